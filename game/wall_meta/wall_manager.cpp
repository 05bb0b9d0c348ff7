// The manager's record, its transactions and its life. Jobs and the tutorial have files of their own.
#include "game/wall_meta/wall_manager.h"

#include <algorithm>

#include "engine/application.h"
#include "engine/base/clock.h"
#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "game/core/ids/constants.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/presentation/effects/vfx_factory.h"
#include "game/progression/arenas/arena_manager.h"
#include "game/services/factories/factories_manager.h"
#include "game/services/saves/database_manager.h"
#include "game/tutorial/tutorial_manager.h"
#include "game/wall_meta/wall_config.h"
#include "game/wall_meta/wall_feature.h"
#include "game/wall_meta/wall_prefs.h"
#include "game/wall_meta/wall_types.h"
#include "game/walls/match/wall_impact_fx.h"
#include "game/walls/mesh/wall_atlas.h"

namespace game {

// These amounts let the wall's screen be tried without an inventory.
static constexpr int PreviewCoins = 5000, PreviewGems = 120;

REGISTER(WallManager)

WallManager* WallManager::Instance() {
    auto* manager = Application::Current().container->Find<WallManager>();
    return manager && manager->_isLive ? manager : nullptr;
}

void WallManager::Construct(Needs needs, const WallConfig* wallConfig, WallAtlasConfig* atlasConfig,
                            FactoriesManager* factoriesManager) {
    needs.IfThere(_arenaManager, _analyticsManager, _progressManager);
    WallConfig::Provide(wallConfig);
    if (atlasConfig)
        WallAtlas::SetConfig(atlasConfig);
    else
        Log::Error("[Wall] WallManagerInstaller has no WallAtlasConfig: walls use the default grid atlas");
    needs.IfThere(_tutorialManager, _databaseManager, _inventoriesManager, _advertisementManager, _itemsManager);
    if (factoriesManager) _vfxFactory = &factoriesManager->GetFactory<VFXFactory>();
}

void WallManager::Initialize() {
    _isLive = true;
    WallTypes::LoadFromItems(_itemsManager);
    if (const WallSettings* remote = WallFeature::LastRemote()) WallTypes::ApplyRemote(*remote);
    WallImpactFX::SetFactory(_vfxFactory);
    // The next change of scenes frees these effects again. A duel brings its own, by content/loading/duel.json.
    if (WallFeature::IsEnabled()) WallImpactFX::Preload();
    _time = Make<WallClock>(_cts.GetToken());
    ReadRecord();
    MigrateRecord();

    if (_tutorialManager)
        _subscriptions.Add(_tutorialManager->OnSequenceCompleted.Subscribe(
            [this](const std::string& sequenceId) { OnTutorialManagerSequenceCompleted(sequenceId); }));
    RollbackUnfinishedTutorialAsync().Forget();

    _lastCreditMono = Mono();
    _subscriptions.Add(_time->ServerAnchored.Subscribe([this](DateTime serverUtc) { OnServerAnchored(serverUtc); }));
    Application& application = Application::Current();
    _subscriptions.Add(application.OnFocus.Subscribe([this](bool isFocused) {
        if (!isFocused) PersistNow();
    }));
    _subscriptions.Add(application.OnQuit.Subscribe([this] { PersistNow(); }));
    _subscriptions.Add(application.OnPause.Subscribe([this](bool isPaused) {
        if (isPaused) PersistNow();
    }));
    if (WallFeature::IsEnabled()) EnsureTimeSync();
}

void WallManager::Tick() {
    if (!_isLive) return;
    if (!_timeSyncStarted && WallFeature::IsEnabled()) EnsureTimeSync();
    _time->Poll();
    if (_save->ArenaPresetPending) TryApplyArenaPreset();
    if (_save->TutorialGiftBricks > 0) TryGiveTutorialBricks();
    if (Jobs().empty()) return;
    CreditJob();
    CompleteTutorialTimerSteps();
}

void WallManager::Dispose() {
    _cts.Cancel();
    _subscriptions.Unsubscribe();
    if (_time) _time->Dispose();
    _isLive = false;
}

// ---- The record.

void WallManager::ReadRecord() {
    std::shared_ptr<WallSaveData> saved;
    std::string damage;
    try {
        if (_databaseManager && _databaseManager->Contain(SaveKey))
            saved = _databaseManager->Receive<WallSaveData>(SaveKey);
    } catch (const std::exception& error) {
        Log::Error(Format("[Wall] save read failed: {0}", error.what()));
        // A file that the system only refuses to read stays where it is, and the store doesn't overwrite it.
        if (dynamic_cast<const FormatError*>(&error)) damage = error.what();
    }
    if (saved) {
        saved->GrowLegacySlots(Layout());
        if (std::ssize(saved->Slots) != Layout().SlotCount()) damage = Format("It has {0} slots.", saved->Slots.size());
    }
    if (!damage.empty()) _databaseManager->SetAside(SaveKey, damage);
    _save = saved && damage.empty() ? saved : Make<WallSaveData>(WallSaveData::CreateNew(Layout()));
}

void WallManager::MigrateRecord() {
    _save->DropWhatLiesOutside(Layout());
    if (_save->SplitWindows(Layout())) Save();
    _save->RestartUntimedJob();
    _save->MoveSingleJobToList();
    if (_save->GrantStarterExtra(Layout())) Save();
}

void WallManager::Save() {
    if (_databaseManager) _databaseManager->ProvideByQueue(SaveKey, _save);
    if (!_inAtomic) OnChanged.Raise();
}

void WallManager::Checkpoint() {
    _uncheckpointedTicks = 0;
    if (_databaseManager && !_inAtomic) _databaseManager->ProvideByQueue(SaveKey, _save);
}

void WallManager::PersistNow() {
    if (!WallFeature::IsEnabled()) return;
    CreditJob();
    Checkpoint();
    try {
        if (_databaseManager) _databaseManager->FlushPendingWrites();
    } catch (const std::exception& error) {
        Log::Warning(Format("[Wall] lifecycle flush failed: {0}", error.what()));
    }
}

bool WallManager::Atomic(const std::function<void()>& mutate) {
    const WallSaveData snapshot = _save->DeepCopy();
    const std::pair<int32_t, int> amounts[] = {{Constants::SoftCurrencyId, Soft()},
                                               {Constants::HardCurrencyId, Gems()},
                                               {Constants::BricksCurrencyId, Bricks()}};
    std::optional<DatabaseManager::WriteBatch> batch;
    bool isCompleted = true;
    try {
        // Inside somebody else's batch, such as that of a purchase, the changes are written with that batch.
        if (_databaseManager && !_databaseManager->IsWriteBatchOpen()) batch = _databaseManager->BeginWriteBatch();
        _inAtomic = true;
        mutate();
        if (batch) batch->Commit();
    } catch (const std::exception& error) {
        isCompleted = batch && batch->IsDurable();
        if (isCompleted)
            Log::Warning(Format("[Wall] transaction durable, replay deferred: {0}", error.what()));
        else
            Log::Error(Format("[Wall] transaction failed, rolled back: {0}", error.what()));
    }
    batch.reset();
    if (!isCompleted) {
        *_save = snapshot;
        for (const auto& [itemId, amount] : amounts)
            if (_inventoriesManager && _inventoriesManager->GetItemAmount(itemId) != amount)
                _inventoriesManager->SetItemAmount(itemId, amount, "wall_rollback");
    }
    _inAtomic = false;
    if (isCompleted) OnChanged.Raise();
    return isCompleted;
}

// ---- The player.

int WallManager::Bricks() const {
    return _inventoriesManager ? _inventoriesManager->GetItemAmount(Constants::BricksCurrencyId) : 0;
}

int WallManager::Soft() const {
    return _inventoriesManager ? _inventoriesManager->GetItemAmount(Constants::SoftCurrencyId) : PreviewCoins;
}

int WallManager::Gems() const {
    return _inventoriesManager ? _inventoriesManager->GetItemAmount(Constants::HardCurrencyId) : PreviewGems;
}

void WallManager::Give(int32_t itemId, int amount, const char* placement) {
    if (_inventoriesManager && amount > 0) _inventoriesManager->AddItem(itemId, amount, placement);
}

void WallManager::Take(int32_t itemId, int amount, const char* placement) {
    if (!_inventoriesManager) return;
    const int taken = std::min(amount, _inventoriesManager->GetItemAmount(itemId));
    if (taken > 0) _inventoriesManager->RemoveItem(itemId, taken, placement);
}

void WallManager::AddBricks(int amount) {
    if (amount < 0)
        Take(Constants::BricksCurrencyId, -amount, "wall_add");
    else
        Give(Constants::BricksCurrencyId, amount, "wall_add");
    Save();
}

int WallManager::League() const {
    const int cheat = WallPrefs::GetInt(LeagueCheatKey, -1);
    if (cheat >= 0) return cheat;
    return _arenaManager ? std::max(_arenaManager->SelectedLeagueIndex(), 0) : 0;
}

void WallManager::BeginMatch() {
    _matchOpen = true;
    EnsureTimeSync();
}

void WallManager::OnMatchFinished() {
    if (!std::exchange(_matchOpen, false)) return;
    ++_save->MatchesPlayed;
    Save();
}

bool WallManager::CheatUnlocked() const { return WallPrefs::GetInt(UnlockedCheatKey, 0) == 1; }

bool WallManager::IsUnlocked() const {
    return WallFeature::IsEnabled() && (MatchesPlayed() >= UnlockAfterMatches() || CheatUnlocked());
}

void WallManager::MarkIntroSeen() {
    if (!std::exchange(_save->IntroSeen, true)) Save();
}

// ---- Time.

DateTime WallManager::UtcNow() { return _time ? _time->UtcNow() : Clock::Current().GetUtcNow(); }
double WallManager::Mono() const { return _time ? _time->MonoSeconds() : Clock::Current().GetRealTime(); }

void WallManager::EnsureTimeSync() {
    if (_databaseManager && _time && !std::exchange(_timeSyncStarted, true)) _time->Sync();
}

// ---- For cheats.

void WallManager::CheatDrainBricks() {
    Take(Constants::BricksCurrencyId, Bricks(), "wall_cheat");
    Save();
}

void WallManager::CheatFinishJob() {
    for (const auto& job : Jobs()) job->RemainingTicks = 0;
    if (!Jobs().empty()) Save();
}

void WallManager::CheatStartLongJob() {
    for (int column = 0; column < Layout().ColumnCount(); ++column) {
        for (int row = 0; row < WallLayout::Rows; ++row) {
            if (IsSlotLocked(column, row) || JobAt(column, row)) continue;
            if (State().Get(column, row) >= WallBuildState::MaxState()) continue;
            _save->Jobs.push_back(NewJob(column, row, NextState(column, row), TimeSpan::FromHours(1)));
            return Save();
        }
    }
}

void WallManager::CheatSetAll(int level) {
    for (int column = 0; column < Layout().ColumnCount(); ++column)
        for (int row = 0; row < WallLayout::Rows; ++row)
            if (Layout().IsSlotUsable(column, row)) _save->Set(column, row, level);
    _save->JobColumn = -1;
    _save->Jobs.clear();
    Save();
}

void WallManager::CheatReset() {
    Take(Constants::BricksCurrencyId, Bricks(), "wall_cheat");
    *_save = WallSaveData::CreateNew(Layout());
    Save();
}

}  // namespace game
