#pragma once
// A snapshot is all saves in one text file (game/services/saves/save_bundle.h). Personal ones lie beside the saves on
// the device. Those of the project lie in the content, so that every tester has them.
#include <filesystem>
#include <string>
#include <vector>

#include "game/devtools/cheats/cheat_kinds.h"

namespace game {

class DatabaseManager;

class BaseSavesCheat : public CheatBase {
    REFLECTED(BaseSavesCheat, CheatBase)
public:
    static constexpr std::string_view SingleFilExtension = ".txt";
    static constexpr std::string_view SaveToLoadPrefs = "CheatSaveToLoadOnPlay";

    static bool IsValidFileName(std::string_view name);
    void Reset() override;  // No snapshot is loaded at the start any more.

protected:
    DatabaseManager* _databaseManager = nullptr;

private:
    void Construct(Needs needs) { needs(_databaseManager); }
};

// This entry only clears the choice of a snapshot when the cheats are reset.
class CheatSavesUtility : public BaseSavesCheat {
    REFLECTED(CheatSavesUtility, BaseSavesCheat)
};

// ---- Writing.

class CheatCreatePersonalSave : public OneShotCheat {
    REFLECTED(CheatCreatePersonalSave, OneShotCheat)
public:
    Event<> OnSaveCreated;  // It is also raised when the name was refused.

    void Use() override;
    void CreateKelvaraDebugView(Screen&) override {}

    std::string SaveName;

private:
    void Construct(Needs needs) { needs(_databaseManager); }
    void SaveAsText();

    DatabaseManager* _databaseManager = nullptr;
};

// It writes into the content of a developer's checkout, so the menu has no button for it.
class CheatCreateProjectSave : public BaseSavesCheat {
    REFLECTED(CheatCreateProjectSave, BaseSavesCheat)
    static void Describe(Fields<CheatCreateProjectSave>& fields);

public:
    void Use();

    std::string SaveName;
};

// ---- Loading.

// One snapshot in a list.
class LoadContainer {
public:
    LoadContainer(std::string fileName, std::filesystem::path path, bool isPersonal, DatabaseManager& databaseManager)
        : FileName(std::move(fileName)),
          _path(std::move(path)),
          _isPersonal(isPersonal),
          _databaseManager(&databaseManager) {}

    // One snapshot at most is loaded at every start. Switching it off clears the choice, whichever it was.
    bool Autoload() const;
    void SetAutoload(bool isOn) const;

    // Replaces all saves and quits, unless `preload` says that no service has read them yet. A file that isn't a whole
    // snapshot is logged and changes nothing.
    void LoadSaves(bool preload) const;
    void Load() const { LoadSaves(false); }
    void Delete() const;

    std::string FileName;  // Only a personal one has its extension here.

private:
    std::filesystem::path _path;
    bool _isPersonal;
    DatabaseManager* _databaseManager;
};

class CheatLoadSave : public BaseSavesCheat {
    REFLECTED(CheatLoadSave, BaseSavesCheat)
public:
    const std::vector<LoadContainer>& Saves() const { return _saves; }
    virtual void UpdateSavesList() = 0;

protected:
    std::vector<LoadContainer> _saves;
};

// It lists every text file beside the saves, so also the run logs and the saves of the last support report.
class CheatLoadPersonalSave : public CheatLoadSave {
    REFLECTED(CheatLoadPersonalSave, CheatLoadSave)
public:
    void UpdateSavesList() override;
};

class CheatLoadProjectSave : public CheatLoadSave {
    REFLECTED(CheatLoadProjectSave, CheatLoadSave)
public:
    void UpdateSavesList() override;
};

// It deletes all saves and quits.
class CheatClearCurrentSave : public OneShotCheat {
    REFLECTED(CheatClearCurrentSave, OneShotCheat)
public:
    void Use() override;

private:
    void Construct(Needs needs) { needs(_databaseManager); }

    DatabaseManager* _databaseManager = nullptr;
};

}  // namespace game
