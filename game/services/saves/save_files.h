#pragma once
// The files of the save store: one text for each key, "<key>.database" in the folder of the player's data.
//
// Texts that are written together are all there the next time, or none, whatever ends the game at whatever moment: they
// go into one pending file first. Once that is in place they count as written, for readers too. When they can't be moved
// to their own files, for example because the disk is full, the next write does that first.
#include <filesystem>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "engine/base/map.h"
#include "game/names.h"
#include "game/services/saves/save_bundle.h"

namespace game {

class SaveFiles {
public:
    using Texts = Map<std::string, std::string>;

    static constexpr std::string_view Extension = ".database";

    explicit SaveFiles(std::filesystem::path folder) : _folder(std::move(folder)) {}

    // Whether a file can have this name: it isn't blank, has no folder in it and isn't that of the pending file. Nothing
    // below takes any other key.
    static bool IsKey(std::string_view key);

    bool Contains(std::string_view key) const;
    std::string Read(std::string_view key) const;  // one that is there
    // Writes the texts in one step. After an exception none of them has reached its own file, or all are pending.
    void Write(const Texts& texts);
    // Puts the texts into the pending file, whose older texts are moved first. After an exception it holds none of the
    // new ones.
    void WritePending(const Texts& texts);
    void Remove(std::string_view key);
    // Gives the file of the key another name and logs why.
    void SetAside(std::string_view key, std::string_view reason);

    // Whole files by their names. `onRefused` is called while the exception of one that can't be read is handled.
    PackedFiles ReadAll(const std::function<void()>& onRefused) const;
    void WriteAll(const PackedFiles& files);
    void RemoveAllBut(const PackedFiles& files);

    // Moves what is still in the pending file to its own files.
    void RecoverPendingWriteBatch();
    // This only logs a failure of the file system, because readers find the texts in the pending file too.
    void TryRecoverPendingWriteBatch();

private:
    std::filesystem::path GetPath(std::string_view key) const;
    std::filesystem::path GetPendingPath() const;
    std::optional<Texts> ReadPending() const;

    const std::filesystem::path _folder;
};

}  // namespace game
