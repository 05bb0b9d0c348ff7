/*
 * Reads whole files and replaces them through temporary neighbours, so that a failed write leaves
 * the old file in place. Replacing goes in phases: all contents are written, then all files are
 * renamed, then, if flushing, the folders are flushed. Failed system calls become filesystem_error
 * exceptions, which SetAside logs instead of passing on.
 */
#include "engine/base/files.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <set>
#include <system_error>

#include "engine/base/format.h"
#include "engine/base/log.h"

namespace engine {

namespace fs = std::filesystem;

namespace {

// Reads errno, so call it straight after the failing call, before anything can overwrite it.
[[noreturn]] void Fail(const char* action, const fs::path& path) {
    const std::error_code error(errno, std::generic_category());
    throw fs::filesystem_error(action, path, error);
}

// Holds only a reference to the path, which must outlive it. When opening throws, the destructor
// doesn't run, so no invalid handle is closed.
class File {
public:
    File(const fs::path& path, int flags) : _path(path), _handle(open(path.c_str(), flags | O_CLOEXEC, 0644)) {
        if (_handle < 0) Fail("cannot open", path);
    }
    ~File() { close(_handle); }
    File(const File&) = delete;

    std::string Read() {
        struct stat info = {};
        if (fstat(_handle, &info) != 0) Fail("cannot read", _path);
        std::string content(info.st_size + 1, '\0');  // one more, to see the end
        for (size_t length = 0;;) {
            const ssize_t count = read(_handle, content.data() + length, content.size() - length);
            if (count < 0 && errno != EINTR) Fail("cannot read", _path);
            if (count > 0) length += count;
            // A file of 10 bytes gets a buffer of 11: once 10 are read, the next read asks for 1
            // and gets 0, the end. A full buffer must grow, because a read into no room also
            // returns 0.
            if (length == content.size()) content.resize(length * 2);
            if (count == 0) {
                content.resize(length);
                return content;
            }
        }
    }
    void Write(std::string_view content) {
        while (!content.empty()) {
            // It may take fewer bytes than offered, so the loop goes on with the rest; an
            // interrupted call is repeated unchanged.
            const ssize_t count = write(_handle, content.data(), content.size());
            if (count < 0 && errno != EINTR) Fail("cannot write", _path);
            if (count > 0) content.remove_prefix(count);
        }
    }
    void Flush() {
        // Some file systems know no flush of a folder.
        if (fsync(_handle) != 0 && errno != EINVAL) Fail("cannot flush", _path);
    }

private:
    const fs::path& _path;
    const int _handle;
};

void Replace(const std::vector<FileContent>& files, bool isFlushing) {
    const auto next = [](const fs::path& path) { return fs::path(path.native() + ".tmp"); };
    std::set<fs::path> folders;
    for (const auto& [path, content] : files) {
        // A bare file name has an empty parent, which can't be created or opened as a folder.
        const fs::path folder = path.has_parent_path() ? path.parent_path() : ".";
        if (folders.insert(folder).second) fs::create_directories(folder);
        const fs::path written = next(path);
        File file(written, O_WRONLY | O_CREAT | O_TRUNC);
        file.Write(content);
        // This comes before the rename, or a crash could leave the final name on data that never
        // reached the disk.
        if (isFlushing) file.Flush();
    }
    for (const auto& [path, content] : files) fs::rename(next(path), path);
    if (isFlushing)
        for (const fs::path& folder : folders) File(folder, O_RDONLY | O_DIRECTORY).Flush();  // the new names, too
}

}  // namespace

std::string ReadFile(const fs::path& path) { return File(path, O_RDONLY).Read(); }

void ReplaceFile(const fs::path& path, std::string_view content) { Replace({{path, content}}, true); }
// The rename still swaps in the whole file, but a power cut soon afterwards may lose the new
// content.
void ReplaceFileQuickly(const fs::path& path, std::string_view content) { Replace({{path, content}}, false); }
void ReplaceFiles(const std::vector<FileContent>& files) { Replace(files, true); }

void SetAside(const fs::path& path, std::string_view reason) {
    try {
        fs::path aside = path.native() + ".unreadable";
        // Tries .unreadable, then .unreadable2, .unreadable3 and so on. Links aren't followed, so
        // a dangling one also counts as taken and the rename can't replace it.
        for (int i = 2; fs::exists(fs::symlink_status(aside)); ++i)
            aside = path.native() + ".unreadable" + std::to_string(i);
        fs::rename(path, aside);
        Log::Error(Format("{0} can't be read; it is kept as {1}. {2}", path.filename().string(),
                          aside.filename().string(), reason));
    } catch (const fs::filesystem_error&) {
        Log::Exception(Format("{0} can't be read. {1}", path.string(), reason));
    }
}

std::vector<fs::path> ListFiles(const fs::path& folder) {
    std::vector<fs::path> files;
    if (!fs::exists(folder)) return files;
    for (const auto& entry : fs::recursive_directory_iterator(folder))
        if (entry.is_regular_file()) files.push_back(entry.path().lexically_relative(folder));
    // Directory iteration has no specified order; sorting makes the result repeatable.
    std::sort(files.begin(), files.end());
    return files;
}

}  // namespace engine
