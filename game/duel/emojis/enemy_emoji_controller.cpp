/*
 * Chooses and times the opponent's emojis. Phase changes, near misses and the player's own emojis
 * come in as events, and the pattern read in OnEnable decides which of them lead to a PlayEmoji.
 * Both forms of PlayEmoji first go through Hesitate, which cancels the emoji still pending and
 * waits, and then hand over to Announce. All of them share one cancel source, so the latest
 * reaction wins.
 */
#include "game/duel/emojis/enemy_emoji_controller.h"

#include <stdexcept>

#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/base/register.h"
#include "engine/tasks/waits.h"
#include "game/combat/combat_attributes.h"
#include "game/core/attributes/reference_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/core/ids/constants.h"
#include "game/duel/fighters/unit.h"
#include "game/duel/game_manager.h"
#include "game/duel/view/hit_particle.h"
#include "game/items/items_config.h"
#include "game/progression/opponent_profiles/enemy_profile_manager.h"

namespace game {

using Legacy::GamePhase;

namespace {

constexpr float MinDelaySeconds = 3, MaxDelaySeconds = 5;
constexpr int OopsPercent = 25, EvilPercent = 50, RandomAnswerPercent = 25;

// Emojis are only seen, so they draw from the stream that leaves the duel's own chances alone.
RandomStream& GetChance() { return Random::Current().looks; }

// With 25 percent, the rolls 0 to 24 pass and 25 fails.
bool Roll(int percent) { return GetChance().Range(0, 100) < percent; }

std::string GetName(EnemyEmojiController::EnemyEmojiType type) {
    // The value serves as an index into the names, so the enum must keep counting up from 0
    // without gaps.
    return std::string(ValueTypeOf<EnemyEmojiController::EnemyEmojiType>()->names[static_cast<size_t>(type)]);
}

bool IsGreetingOrGoodGame(int32_t id) {
    return id == Constants::GGEmojiId || id == Constants::GGTextId || id == Constants::HiEmojiId ||
           id == Constants::HiTextId;
}

}  // namespace

REGISTER(EnemyEmojiController)
void EnemyEmojiController::Describe(Fields<EnemyEmojiController>& fields) {
    FIELDS(_unit, _hitParticle, _emojiDictionary);
}

void EnemyEmojiController::OnEnable() {
    _enemyEmojiPattern = _enemyProfileManager->GetEmojiPattern();
    _healthAttribute = _unit->GetAttribute<CharacteristicsTag, HealthAttribute>();
    WhileEnabled(_gameplayEventsManager->GameplayEvent.Subscribe(
        [this](GameplayEventType type, const DataRef& data) { OnGameplayEvent(type, data); }));
    WhileEnabled(_gameManager->OnPhaseChanged.Subscribe([this](GamePhase phase) { OnPhaseChanged(phase); }));
    WhileEnabled(_hitParticle->OnNearMiss.Subscribe([this] { OnNearMiss(); }));
}

// Drops a pending emoji, so that none is announced after the controller is disabled.
void EnemyEmojiController::OnDisable() { _cancellationTokenSource.Cancel(); }

// ---- reactions

void EnemyEmojiController::OnNearMiss() {
    if (_enemyEmojiPattern == EnemyEmojiPattern::Unfriendly) PlayEmoji(EnemyEmojiType::Lol).Forget();
}

void EnemyEmojiController::OnPhaseChanged(GamePhase phase) {
    const bool isOver = phase == GamePhase::Win || phase == GamePhase::Lose;
    // Patterns without a case here, such as Passive and RandomAnswer, take no notice of phases.
    switch (_enemyEmojiPattern) {
        case EnemyEmojiPattern::Unfriendly:
            if (phase == GamePhase::PlayerHitted && Roll(OopsPercent)) PlayEmoji(EnemyEmojiType::Oops).Forget();
            // At a health of 0 or less Evil is certain and no roll is made; above that it comes by
            // chance.
            if (phase == GamePhase::EnemyHitted && (_healthAttribute->Value() <= 0 || Roll(EvilPercent)))
                PlayEmoji(EnemyEmojiType::Evil).Forget();
            break;
        case EnemyEmojiPattern::Emotional:
            // Called for whichever phase comes first. It stands before the other reactions, so if
            // the same phase also sets off Cry or GG, that one replaces the greeting.
            GreetOnce(EnemyEmojiType::Hi);
            if (phase == GamePhase::EnemyHitted) PlayEmoji(EnemyEmojiType::Cry).Forget();
            if (isOver) PlayEmoji(EnemyEmojiType::GG).Forget();
            break;
        case EnemyEmojiPattern::Friendly:
            GreetOnce(EnemyEmojiType::GoodLuck);
            if (isOver) PlayEmoji(EnemyEmojiType::GG).Forget();
            break;
        default:
            break;
    }
}

void EnemyEmojiController::GreetOnce(EnemyEmojiType greeting) {
    // The flag is set before the emoji is sent, so a greeting that gets cancelled is not tried
    // again.
    if (!std::exchange(_isHello, true)) PlayEmoji(greeting).Forget();
}

void EnemyEmojiController::OnGameplayEvent(GameplayEventType gameplayEventType, const DataRef& data) {
    // Only the player's two kinds go on from here; the kinds that Announce sends for the opponent
    // are left out, so he does not answer himself.
    if (gameplayEventType != GameplayEventType::PlayerAnimationEmoji &&
        gameplayEventType != GameplayEventType::PlayerTextEmoji)
        return;
    if (auto* itemData = data.As<ItemData>())
        TryPlayEmoji(*itemData);
    else
        Log::Error("The player has sent an emoji that is no item.");
}

void EnemyEmojiController::TryPlayEmoji(ItemData& itemData) {
    const int32_t id = itemData.Id();
    switch (_enemyEmojiPattern) {
        case EnemyEmojiPattern::Friendly:
            // Only the text form gets thanks; the emoji with GGEmojiId does not.
            if (id == Constants::GGTextId) PlayEmoji(EnemyEmojiType::Thanks).Forget();
            break;
        case EnemyEmojiPattern::Passive:
            // He sends the player's own emoji back, and does so only for greetings and good games.
            if (IsGreetingOrGoodGame(id)) PlayEmoji(Ref<ItemData>(&itemData)).Forget();
            break;
        case EnemyEmojiPattern::RandomAnswer:
            // All is a key of its own in _emojiDictionary, not a union of the other lists, so it
            // needs its own entries.
            if (Roll(RandomAnswerPercent)) PlayEmoji(EnemyEmojiType::All).Forget();
            break;
        default:
            break;
    }
}

// ---- sending

Task<> EnemyEmojiController::PlayEmoji(EnemyEmojiType emojiType) {
    // The list is looked up only after the wait, so a type without emojis throws seconds after its
    // cause, and not at all if a newer reaction cancels it first.
    co_await Hesitate();
    const auto* items = _emojiDictionary.Find(emojiType);
    if (!items || items->empty())
        throw std::runtime_error("The opponent has no emoji of the type " + GetName(emojiType));
    Announce(*GetChance().Pick(*items));
}

Task<> EnemyEmojiController::PlayEmoji(Ref<ItemData> itemData) {
    co_await Hesitate();
    Announce(*itemData);
}

Task<> EnemyEmojiController::Hesitate() {
    _cancellationTokenSource.Cancel();
    // The new source exists before the first wait, so that a reaction or a disable in this very frame can cancel it.
    _cancellationTokenSource = CancelSource();
    // Kept in a local, because the next call replaces the member while this one still waits; each
    // wait thus stays tied to its own source.
    const CancelToken token = _cancellationTokenSource.GetToken();
    co_await NextFrame(token);
    // The bounds are floats, so the pause can be any fraction between 3 and 5 seconds, on top of
    // the frame above.
    co_await Seconds(GetChance().Range(MinDelaySeconds, MaxDelaySeconds), token);
}

void EnemyEmojiController::Announce(const ItemData& itemData) const {
    // The item itself tells how it is shown: with an EnemyVideoAttribute it goes out as an
    // animation, without one as text.
    const bool isAnimated = itemData.ContainAttribute<StaticsTag, EnemyVideoAttribute>();
    _gameplayEventsManager->PlayEmoji(
        isAnimated ? GameplayEventType::EnemyAnimationEmoji : GameplayEventType::EnemyTextEmoji, itemData.Id());
}

}  // namespace game
