/*
 * Writes all saves into one named text file and puts such a file back in their place. The writing
 * cheats check the name and hand DatabaseManager a path in the personal or the project folder. The
 * loading cheats list a folder as LoadContainers, whose LoadSaves reads a file completely before
 * it replaces anything. After a load outside the start, the application quits, so that no service
 * goes on with what it read from the old saves. The snapshot for the next start is held in the
 * settings as one file name.
 */
#include "game/devtools/cheats/save_cheats.h"

#include <algorithm>

#include "engine/application.h"
#include "engine/base/files.h"
#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/base/settings_store.h"
#include "engine/base/strings.h"
#include "game/core/ids/constants.h"
#include "game/services/saves/database_manager.h"

namespace game {

namespace fs = std::filesystem;

namespace {

const fs::path& GetPersonalFolder() { return Application::Current().settings.data; }
fs::path GetProjectFolder() { return Application::Current().settings.content / Constants::SavesDirectory; }
SettingsStore& GetSettings() { return *Application::Current().settingsStore; }

fs::path GetSnapshotPath(const fs::path& folder, const std::string& name) {
    // The extension is appended as text, so the name "run.2" becomes "run.2.txt" and keeps its
    // ".2".
    return folder / (name + std::string(BaseSavesCheat::SingleFilExtension));
}

std::vector<fs::path> ListSnapshots(const fs::path& folder) {
    std::vector<fs::path> files = ListFiles(folder);
    std::erase_if(files, [](const fs::path& file) {
        // Drops files in subfolders as well as other types: "a.txt" stays, "old/a.txt" goes.
        return file.has_parent_path() || file.extension() != BaseSavesCheat::SingleFilExtension;
    });
    return files;
}

}  // namespace

REGISTER(BaseSavesCheat)
REGISTER(CheatSavesUtility)

bool BaseSavesCheat::IsValidFileName(std::string_view name) {
    // The length is given because the last character is a NUL, at which a plain literal would end
    // after two.
    constexpr std::string_view Forbidden("/\\\0", 3);
    return !IsBlank(name) && name.find_first_of(Forbidden) == name.npos;
}

void BaseSavesCheat::Reset() { GetSettings().SetText(SaveToLoadPrefs, ""); }

// ---- Writing.

REGISTER(CheatCreatePersonalSave)

void CheatCreatePersonalSave::Use() {
    SaveAsText();
    // Raised after the writing, so a listener that reads the folder again finds the new file.
    OnSaveCreated.Raise();
}

void CheatCreatePersonalSave::SaveAsText() {
    if (!BaseSavesCheat::IsValidFileName(SaveName)) return;
    if (_databaseManager->TryWriteBundle(GetSnapshotPath(GetPersonalFolder(), SaveName)))
        Log::Info("Save (" + SaveName + ") successfully created!");
}

REGISTER(CheatCreateProjectSave)
void CheatCreateProjectSave::Describe(Fields<CheatCreateProjectSave>& fields) { FIELDS(SaveName); }

void CheatCreateProjectSave::Use() {
    // The name is used up even if it is refused or the writing fails, so each use needs a new one.
    const std::string name = std::exchange(SaveName, "");
    const fs::path path = GetSnapshotPath(GetProjectFolder(), name);
    if (IsValidFileName(name) && _databaseManager->TryWriteBundle(path))
        Log::Info("Save at path " + path.string() + " Succeeded!");
}

// ---- Loading.

bool LoadContainer::Autoload() const { return GetSettings().GetText(BaseSavesCheat::SaveToLoadPrefs) == FileName; }

void LoadContainer::SetAutoload(bool isOn) const {
    // Personal and project snapshots share this one key. Their names differ by the extension:
    // "a.txt" is personal, "a" is the project's.
    GetSettings().SetText(BaseSavesCheat::SaveToLoadPrefs, isOn ? FileName : "");
}

void LoadContainer::LoadSaves(bool preload) const {
    if (_isPersonal) Log::Info("Loading personal save: " + FileName);
    PackedFiles files;
    try {
        // A damaged file fails here, while the current saves are still untouched.
        files = ReadBundle(_path);
    } catch (const FormatError& error) {
        return Log::Error(Format("{0} is no snapshot of the saves, so nothing is loaded. {1}", FileName, error.what()));
    }
    try {
        _databaseManager->ReplaceSaves(files, preload ? DatabaseManager::Then::GoOn : DatabaseManager::Then::Close);
    } catch (const fs::filesystem_error& error) {
        return Log::Error(Format("Failed to write file {0}: {1}", error.path1().filename().string(), error.what()));
    }
    if (!preload) Application::Current().Quit();
}

void LoadContainer::Delete() const { fs::remove(_path); }

REGISTER(CheatLoadSave)
REGISTER(CheatLoadPersonalSave)

void CheatLoadPersonalSave::UpdateSavesList() {
    _saves.clear();
    for (const fs::path& file : ListSnapshots(GetPersonalFolder()))
        _saves.emplace_back(file.string(), GetPersonalFolder() / file, true, *_databaseManager);
}

REGISTER(CheatLoadProjectSave)

void CheatLoadProjectSave::UpdateSavesList() {
    _saves.clear();
    for (const fs::path& file : ListSnapshots(GetProjectFolder()))
        _saves.emplace_back(file.stem().string(), GetProjectFolder() / file, false, *_databaseManager);
}

REGISTER(CheatClearCurrentSave)

void CheatClearCurrentSave::Use() {
    // Replacing the saves with an empty set is what deletes them.
    _databaseManager->ReplaceSaves({}, DatabaseManager::Then::Close);
    Application::Current().Quit();
}

}  // namespace game
