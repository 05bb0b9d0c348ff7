/*
 * Keeps the text of each key in its own file and leads a batch of several texts through one
 * pending file. Contains and Read look into the pending file first, so a batch counts as soon as
 * that file is in place. The methods that change saves therefore move an older batch out before
 * anything else; otherwise it would hide their result or later overwrite it. They all rest on
 * ReadPending, which renames a damaged pending file, so even a const lookup can change the folder.
 */
#include "game/services/saves/save_files.h"

#include "engine/base/files.h"
#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/serializer.h"
#include "engine/base/strings.h"

namespace game {

namespace fs = std::filesystem;

namespace {

constexpr std::string_view PendingKey = "PurchaseProtection.PendingWriteBatch";
// The extension makes 209 bytes of the longest key, which leaves 46 for further additions.
constexpr size_t LongestKey = 200;  // with what is added to it, a file name has 255 bytes at most

// A folder in the place of a file would keep out all saves for good.
fs::path MakeWritable(fs::path path) {
    if (fs::is_directory(path)) engine::SetAside(path, "It is a folder.");
    return path;
}

// Returns the names of the save files that lie directly in the folder.
std::vector<fs::path> ListSaves(const fs::path& folder) {
    std::vector<fs::path> files = ListFiles(folder);
    // What has a parent path lies in a subfolder and is left out.
    std::erase_if(
        files, [](const fs::path& file) { return file.extension() != SaveFiles::Extension || file.has_parent_path(); });
    return files;
}

}  // namespace

bool SaveFiles::IsKey(std::string_view key) {
    // The length 3 is given because the set contains a zero character, which would otherwise end
    // it after the backslash.
    return !IsBlank(key) && key.size() <= LongestKey && key != PendingKey &&
           key.find_first_of(std::string_view("/\\\0", 3)) == key.npos;
}

fs::path SaveFiles::GetPath(std::string_view key) const { return _folder / std::string(key).append(Extension); }
fs::path SaveFiles::GetPendingPath() const { return _folder / std::string(PendingKey).append(".pending"); }

bool SaveFiles::Contains(std::string_view key) const {
    const auto pending = ReadPending();
    return (pending && pending->Contains(key)) || fs::exists(GetPath(key));
}

std::string SaveFiles::Read(std::string_view key) const {
    if (const auto pending = ReadPending())
        if (const std::string* text = pending->Find(key)) return *text;
    if (fs::is_directory(GetPath(key))) throw FormatError("It is a folder.");
    return ReadFile(GetPath(key));
}

void SaveFiles::Write(const Texts& texts) {
    // Several texts go into the pending file, and the next line moves them to their own files. A
    // single text needs no batch, but older pending texts must be moved before it is written, or
    // they would win over it. With no texts at all this only recovers.
    if (texts.size() > 1) WritePending(texts);
    RecoverPendingWriteBatch();
    if (texts.size() == 1) ReplaceFile(MakeWritable(GetPath(texts.begin()->key)), texts.begin()->value);
}

void SaveFiles::WritePending(const Texts& texts) {
    // The pending file holds one batch, so the older one must reach its own files before it is
    // replaced.
    RecoverPendingWriteBatch();
    try {
        ReplaceFile(GetPendingPath(), ToJson(texts, {TypeTags::None}));
    } catch (...) {
        // The removal must not throw, or its error would take the place of the one that is passed
        // on.
        std::error_code ignored;
        fs::remove(GetPendingPath(), ignored);  // it may be there, but perhaps not for long
        throw;
    }
}

void SaveFiles::Remove(std::string_view key) {
    // A text still pending would bring the key back after its file is gone.
    RecoverPendingWriteBatch();
    fs::remove(GetPath(key));
}

void SaveFiles::SetAside(std::string_view key, std::string_view reason) {
    RecoverPendingWriteBatch();
    engine::SetAside(GetPath(key), reason);
}

PackedFiles SaveFiles::ReadAll(const std::function<void()>& onRefused) const {
    PackedFiles files;
    // The try stands inside the loop, so one unreadable file is reported and the others are still
    // read.
    for (const fs::path& file : ListSaves(_folder)) try {
            files[file.string()] = ReadFile(_folder / file);
        } catch (const std::system_error&) {
            onRefused();
        }
    return files;
}

void SaveFiles::WriteAll(const PackedFiles& files) {
    RecoverPendingWriteBatch();
    std::vector<FileContent> contents;
    for (const auto& [name, content] : files) contents.push_back({MakeWritable(_folder / name), content});
    ReplaceFiles(contents);
}

void SaveFiles::RemoveAllBut(const PackedFiles& files) {
    // Pending texts become files first, so that they are compared with the names to keep like all
    // others.
    RecoverPendingWriteBatch();
    for (const fs::path& name : ListSaves(_folder)) {
        if (files.Contains(name.string())) continue;
        std::error_code error;
        fs::remove(_folder / name, error);
        if (error)
            Log::Error(Format("Failed to delete file: {0} Exception: {1}", (_folder / name).string(), error.message()));
    }
}

void SaveFiles::RecoverPendingWriteBatch() {
    const auto pending = ReadPending();
    if (!pending) return;
    std::vector<FileContent> files;
    for (const auto& [key, text] : *pending) files.push_back({MakeWritable(GetPath(key)), text});
    // The pending file goes only after all its texts are in place. If the game ends between the
    // two steps, the next recovery writes the same texts again, which does no harm.
    ReplaceFiles(files);
    fs::remove(GetPendingPath());
    Log::Info(Format("[PurchaseProtection] Save batch committed; files={0}", pending->size()));
}

void SaveFiles::TryRecoverPendingWriteBatch() {
    try {
        RecoverPendingWriteBatch();
    } catch (const fs::filesystem_error&) {
        Log::Exception("the saves stay in the pending file until the next write");
    }
}

std::optional<SaveFiles::Texts> SaveFiles::ReadPending() const {
    const fs::path path = GetPendingPath();
    if (!fs::exists(path)) return std::nullopt;
    try {
        // Thrown as a FormatError, so that the handler below moves the folder out of the way.
        if (fs::is_directory(path)) throw FormatError("It is a folder.");
        const std::string text = ReadFile(path);
        std::optional<Texts> pending;
        // A blank file leaves `pending` at none and is treated like a damaged one.
        if (!IsBlank(text)) ReadJson(text, pending);
        if (!pending) throw FormatError("Purchase write batch is empty.");
        for (const auto& [key, _] : *pending)
            if (!IsKey(key)) throw FormatError("Invalid purchase write batch key.");
        return pending;
    } catch (const FormatError& error) {  // it will never get better
        // If the file stayed, every later write would fail on it. Other exceptions pass through
        // and leave it in place, since its texts may still be readable another time.
        engine::SetAside(path, error.what());
        return std::nullopt;
    }
}

}  // namespace game
