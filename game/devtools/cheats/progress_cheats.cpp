// Cheats that move the player on: upgrades, arenas, quests, tutorials, offers and tasks.
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "game/core/attributes/tags.h"
#include "game/core/ids/constants.h"
#include "game/devtools/cheats/cheat_kinds.h"
#include "game/progression/arenas/arena_manager.h"
#include "game/progression/quests/quest.h"
#include "game/progression/quests/quests_manager.h"
#include "game/progression/upgrades/upgrade_manager.h"
#include "game/services/timers/timer_manager.h"
#include "game/shop/adverts/advertisement_manager.h"
#include "game/shop/offers/offers_manager.h"
#include "game/tasks/daily_offers_manager.h"
#include "game/tasks/tasks_manager.h"
#include "game/tokens/token_attributes.h"
#include "game/tokens/tokens_manager.h"
#include "game/tutorial/tutorial_manager.h"

namespace game {

namespace {

// One level is given without payment.
class CheatDoUpgrade : public OneShotCheat {
    REFLECTED(CheatDoUpgrade, OneShotCheat)
    static void Describe(Fields<CheatDoUpgrade>& fields) { FIELDS(_upgradeId); }
    void Construct(Needs needs) { needs(_upgradeManager); }
    // The upgrade's name is appended so that several entries of this class, each with its own
    // `_upgradeId`, can be told apart in the menu.
    std::string CheatName() const override { return Base::CheatName() + " " + _upgradeId.TryGetName(); }
    // The `false` is what leaves out the payment. The task's result is dropped, so this entry
    // doesn't report an upgrade that didn't happen.
    void Use() override { _upgradeManager->TryUpgrade(_upgradeId, false).Forget(); }

    UIDRef<UpgradeConfig> _upgradeId;
    UpgradeManager* _upgradeManager = nullptr;
};
REGISTER(CheatDoUpgrade)

class CheatSkipArea : public OneShotCheat {
    REFLECTED(CheatSkipArea, OneShotCheat)
    void Construct(Needs needs) { needs(_arenaManager); }
    // Moves on by one arena for each use. All the work is left to ArenaManager, and no display is
    // refreshed from here, unlike in CheatSkipMatch.
    void Use() override { _arenaManager->ForceCompleteCurrentArena(); }

    ArenaManager* _arenaManager = nullptr;
};
REGISTER(CheatSkipArea)

class CheatRevertArea : public OneShotCheat {
    REFLECTED(CheatRevertArea, OneShotCheat)
    void Construct(Needs needs) { needs(_arenaManager); }
    // The counterpart of CheatSkipArea. There is no check for a previous arena here, so the first
    // arena is ArenaManager's case to handle.
    void Use() override { _arenaManager->ForceRevertToPreviousArena(); }

    ArenaManager* _arenaManager = nullptr;
};
REGISTER(CheatRevertArea)

class CheatFinishCurrentQuest : public OneShotCheat {
    REFLECTED(CheatFinishCurrentQuest, OneShotCheat)
    void Construct(Needs needs) { needs(_questsManager); }

    void Use() override {
        // The current quest is asked for anew on each use, so no pointer to a finished quest is
        // kept between uses. With no current quest the tester gets a warning in the log, not
        // silence.
        if (Quest* quest = _questsManager->GetCurrentQuest())
            quest->Complete();
        else
            Log::Warning("There is no current quest to finish.");
    }

    QuestsManager* _questsManager = nullptr;
};
REGISTER(CheatFinishCurrentQuest)

// It only has its entry in the menu.
class CheatGachaLevelUp : public OneShotCheat {
    REFLECTED(CheatGachaLevelUp, OneShotCheat)
    void Use() override {}
};
REGISTER(CheatGachaLevelUp)

// ---- Tutorials.

class CheatCompleteTutorials : public OneShotCheat {
    REFLECTED(CheatCompleteTutorials, OneShotCheat)
    static void Describe(Fields<CheatCompleteTutorials>& fields) { FIELDS(_sequencesId); }
    void Construct(Needs needs) { needs(_tutorialManager); }

    void Use() override {
        // The sequences are completed in the order of the list, and an empty list does nothing.
        // Each id is passed on without asking whether it is already complete, as CheatFinishFight
        // does.
        for (const std::string& sequenceId : _sequencesId) _tutorialManager->CompleteTutorialSequence(sequenceId);
    }

    std::vector<std::string> _sequencesId;
    TutorialManager* _tutorialManager = nullptr;
};
REGISTER(CheatCompleteTutorials)

class CheatSkipTutorials : public OneShotCheat {
    REFLECTED(CheatSkipTutorials, OneShotCheat)
    void Construct(Needs needs) { needs(_tutorialManager); }
    // Takes whichever tutorial is active now, where CheatCompleteTutorials works from configured
    // ids and doesn't care which of them is running.
    void Use() override { _tutorialManager->SkipActiveTutorial(); }

    TutorialManager* _tutorialManager = nullptr;
};
REGISTER(CheatSkipTutorials)

// ---- Adverts, offers and tasks.

class CheatDisableAds : public ToggleCheat {
    REFLECTED(CheatDisableAds, ToggleCheat)
    static void Describe(Fields<CheatDisableAds>& fields) { FIELDS(_skipRV, _skipInterstitial); }
    void Construct(Needs needs) { needs(_advertisementManager); }

    // Each flag guards its own setting, so one entry can't overwrite the setting of another. With
    // `_skipRV` true and `_skipInterstitial` false, switching on sets SkipRV and leaves
    // SkipInterstitial as it was. Switching off writes false by the same path, and an entry with
    // neither flag changes nothing.
    void Toggle(bool isOn) override {
        if (_skipRV) _advertisementManager->SkipRV = isOn;
        if (_skipInterstitial) _advertisementManager->SkipInterstitial = isOn;
    }

    bool _skipRV = false, _skipInterstitial = false;  // These say which adverts the switch is for.
    AdvertisementManager* _advertisementManager = nullptr;
};
REGISTER(CheatDisableAds)

// The boosts can be offered again, and the daily offers begin a new day.
class CheatResetTimedOffers : public OneShotCheat {
    REFLECTED(CheatResetTimedOffers, OneShotCheat)
    void Construct(Needs needs) { needs(_offersManager, _tokensManager, _timerManager, _dailyOffersManager); }

    void Use() override {
        // An offer that isn't found is passed over, and the other one is still reset.
        for (const int32_t offerId : {Constants::QuickBoostOfferId, Constants::EpicBoostOfferId})
            if (const OfferData* offer = _offersManager->GetOfferData(offerId)) ResetOffer(*offer);
        // Runs on every use, even when neither boost could be reset.
        _dailyOffersManager->ResetAllTimers();
    }

    // Reads the token and the timer from the offer's own attributes, so a further offer needs no
    // code here beyond its id in the list in Use.
    void ResetOffer(const OfferData& offer) {
        const auto* timer = offer.GetAttribute<StaticsTag, TimerAttribute>();
        const auto* token = offer.GetAttribute<StaticsTag, TokenIdAttribute>();
        // Everything is checked before anything is changed, so an offer is reset whole or not at
        // all. An id of 0 counts as not set: a timer with id 12 beside a token with id 0 leaves
        // both untouched.
        if (!timer || !token || timer->Id() == 0 || token->TokenId() == 0) return;
        // The token and the timer are reset together, because with just one of them changed the
        // offer would be left half reset.
        _tokensManager->RemoveToken(token->TokenId());
        // The span is negative, so the timer gets an end that has already passed and not a new
        // wait.
        _timerManager->SetTimer(timer->Id(), TimeSpan::FromDays(-7));
    }

    OffersManager* _offersManager = nullptr;
    TokensManager* _tokensManager = nullptr;
    TimerManager* _timerManager = nullptr;
    DailyOffersManager* _dailyOffersManager = nullptr;
};
REGISTER(CheatResetTimedOffers)

// The player is dealt a new set of daily tasks.
class CheatSkipDailyTask : public OneShotCheat {
    REFLECTED(CheatSkipDailyTask, OneShotCheat)
    void Construct(Needs needs) { needs(_dailyTasksManager); }
    void Use() override { _dailyTasksManager->SetTasksConfig(true); }

    DailyTasksManager* _dailyTasksManager = nullptr;
};
REGISTER(CheatSkipDailyTask)

}  // namespace

}  // namespace game
