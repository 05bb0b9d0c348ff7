#include "engine/base/files.h"

#include <fcntl.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <system_error>

namespace engine {

namespace fs = std::filesystem;

namespace {

[[noreturn]] void Fail(const char* action, const fs::path& path) {
    const std::error_code error(errno, std::generic_category());
    throw fs::filesystem_error(action, path, error);
}

class File {
public:
    File(const fs::path& path, int flags) : _path(path), _handle(open(path.c_str(), flags | O_CLOEXEC, 0644)) {
        if (_handle < 0) Fail("cannot open", path);
    }
    ~File() { close(_handle); }
    File(const File&) = delete;

    std::string Read() {
        std::string content;
        for (size_t length = 0;;) {
            content.resize(std::max<size_t>(content.size() * 2, 1 << 16));
            const ssize_t count = read(_handle, content.data() + length, content.size() - length);
            if (count < 0 && errno != EINTR) Fail("cannot read", _path);
            if (count > 0) length += count;
            if (count == 0) {
                content.resize(length);
                return content;
            }
        }
    }
    void Write(std::string_view content) {
        while (!content.empty()) {
            const ssize_t count = write(_handle, content.data(), content.size());
            if (count < 0 && errno != EINTR) Fail("cannot write", _path);
            if (count > 0) content.remove_prefix(count);
        }
    }
    void Flush() {
        if (fsync(_handle) != 0) Fail("cannot flush", _path);
    }

private:
    const fs::path& _path;
    const int _handle;
};

}  // namespace

std::string ReadFile(const fs::path& path) { return File(path, O_RDONLY).Read(); }

void ReplaceFile(const fs::path& path, std::string_view content) {
    const fs::path folder = path.has_parent_path() ? path.parent_path() : ".";
    fs::create_directories(folder);
    const fs::path next = path.native() + ".tmp";
    {
        File file(next, O_WRONLY | O_CREAT | O_TRUNC);
        file.Write(content);
        file.Flush();
    }
    fs::rename(next, path);
    File(folder, O_RDONLY | O_DIRECTORY).Flush();  // the new name, too
}

std::vector<fs::path> ListFiles(const fs::path& folder) {
    std::vector<fs::path> files;
    if (!fs::exists(folder)) return files;
    for (const auto& entry : fs::recursive_directory_iterator(folder))
        if (entry.is_regular_file()) files.push_back(entry.path().lexically_relative(folder));
    std::sort(files.begin(), files.end());
    return files;
}

}  // namespace engine
