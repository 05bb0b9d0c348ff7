#pragma once
// The controller lets the opponent send emojis as a person would: he greets, reacts to hits and misses, and answers the
// player. What he reacts to depends on his pattern, which is drawn once for each duel.
//
// Each emoji comes a few seconds after its cause. Only one is pending at a time, so a newer reaction replaces an older
// one. The controller only announces the emoji, and a GameplayEventView shows it.
#include "engine/scene/component.h"
#include "engine/tasks/task.h"
#include "game/duel/game_phase.h"
#include "game/progression/gameplay_events/gameplay_events_manager.h"
#include "game/progression/opponent_profiles/enemy_profile_config.h"

namespace game {

class EnemyProfileManager;
class HealthAttribute;
class ItemData;

namespace Legacy {
class GameManager;
class HitParticle;
class Unit;
}  // namespace Legacy

class EnemyEmojiController : public Component {
    REFLECTED(EnemyEmojiController, Component)
    static void Describe(Fields<EnemyEmojiController>& fields);

public:
    enum class EnemyEmojiType { All, Hi, GG, Thanks, GoodLuck, Cry, Evil, Oops, Lol };

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void Construct(Needs needs) { needs(_gameplayEventsManager, _gameManager, _enemyProfileManager); }

    void OnNearMiss();
    void OnPhaseChanged(Legacy::GamePhase phase);
    void OnGameplayEvent(GameplayEventType gameplayEventType, const DataRef& data);
    void GreetOnce(EnemyEmojiType greeting);
    void TryPlayEmoji(ItemData& itemData);  // It answers this emoji of the player.

    Task<> PlayEmoji(EnemyEmojiType emojiType);
    Task<> PlayEmoji(Ref<ItemData> itemData);
    // The wait cancels the pending emoji, and is itself cancelled by the next one.
    Task<> Hesitate();
    void Announce(const ItemData& itemData) const;

    Ref<Legacy::Unit> _unit;
    Ref<Legacy::HitParticle> _hitParticle;
    Map<EnemyEmojiType, std::vector<Ref<ItemData>>> _emojiDictionary;  // Each type needs one.

    GameplayEventsManager* _gameplayEventsManager = nullptr;
    const Legacy::GameManager* _gameManager = nullptr;
    const EnemyProfileManager* _enemyProfileManager = nullptr;

    EnemyEmojiPattern _enemyEmojiPattern = EnemyEmojiPattern::Disable;
    CancelSource _cancellationTokenSource;
    Ref<HealthAttribute> _healthAttribute;
    bool _isHello = false;  // He has greeted in this duel.
};

}  // namespace game
