#pragma once
// A web server on this computer, for one test: it answers each request with the next of the texts that it was given,
// as they are, and keeps what was asked.
#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include <mutex>
#include <string>
#include <thread>
#include <vector>

class WebServer {
public:
    explicit WebServer(std::vector<std::string> answers) : _answers(std::move(answers)) {
        sockaddr_in place{};
        place.sin_family = AF_INET;
        place.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        socklen_t size = sizeof place;
        bind(_socket, reinterpret_cast<sockaddr*>(&place), size);
        listen(_socket, 8);
        getsockname(_socket, reinterpret_cast<sockaddr*>(&place), &size);
        address = "http://127.0.0.1:" + std::to_string(ntohs(place.sin_port));
        _thread = std::thread([this] { Serve(); });
    }
    ~WebServer() {
        shutdown(_socket, SHUT_RDWR);
        _thread.join();
        close(_socket);
    }

    // All requests so far, one after another.
    std::string GetRequests() {
        const std::lock_guard lock(_mutex);
        return _requests;
    }

    std::string address;

private:
    void Serve() {
        for (const std::string& answer : _answers) {
            const int client = accept(_socket, nullptr, nullptr);
            if (client < 0) return;
            std::string request;
            char part[4096];
            while (!IsWhole(request)) {
                const ssize_t count = read(client, part, sizeof part);
                if (count <= 0) break;
                request.append(part, count);
            }
            {
                const std::lock_guard lock(_mutex);
                _requests += request;
            }
            send(client, answer.data(), answer.size(), MSG_NOSIGNAL);  // The client may have gone.
            close(client);
        }
    }
    static bool IsWhole(const std::string& request) {
        const size_t end = request.find("\r\n\r\n");
        if (end == request.npos) return false;
        const size_t length = request.find("Content-Length: ");
        return length > end || request.size() - end - 4 >= std::stoul(request.substr(length + 16));
    }

    const std::vector<std::string> _answers;
    const int _socket = socket(AF_INET, SOCK_STREAM, 0);
    std::mutex _mutex;
    std::string _requests;
    std::thread _thread;
};
