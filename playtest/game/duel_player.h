#pragma once
// Plays duels as a person does: looks, hesitates, swipes with a finger that isn't quite sure, picks up what lies near and
// ducks behind his cover. He knows no more than what can be seen, and his fingers take the way of real ones.
//
//     DuelPlayer player(*application, 7);
//     while (!isOver) {
//         player.Play();
//         application->Frame();
//     }
#include <deque>
#include <optional>

#include "engine/application.h"
#include "engine/base/object.h"
#include "engine/base/random.h"
#include "engine/space/math.h"
#include "game/names.h"

namespace game {

namespace Legacy {
class SquareJoystick;
}

class DuelPlayer {
public:
    struct Skill {
        float reaction = 0.25f;  // seconds from what happens to what he does about it
        float aimError = 0.2f;   // metres at the opponent's side
        float patience = 4;      // seconds until he shoots at a cover behind which he sees nobody
    };

    DuelPlayer(Application& application, uint64_t seed, Skill skill);
    DuelPlayer(Application& application, uint64_t seed) : DuelPlayer(application, seed, Skill()) {}

    // Before each frame, from the moment on in which the duel is there.
    void Play();
    // Takes his finger off the screen.
    void Lift();

private:
    struct Look {
        double time;
        std::optional<vec3> opponent;  // a part of him that nothing hides
        float x;                       // the middle of him
    };

    void FindDuel();
    void Aim();
    std::optional<vec3> FindOpponent() const;
    float GetLead() const;
    vec3 Guess();
    void Hide();
    float ChoosePlace();
    void Touch(vec2 position);
    double Now() const;

    Application& _application;
    RandomStream _chance;
    const Skill _skill;
    Ref<SceneObject> _scope, _player, _opponent;
    Ref<Legacy::SquareJoystick> _joystick;
    std::optional<vec2> _finger;  // where it touches the screen

    // In the scope.
    std::deque<Look> _looks;
    std::optional<vec3> _target;  // where he believes the opponent to be
    double _targetTime = 0;
    vec2 _error{0};
    double _restsUntil = 0;
    double _isOnTargetSince = 0;
    double _aimsSince = 0;

    // Behind his cover.
    double _hidesSince = 0;
    double _nextMove = 0;
    float _place = 0;
};

}  // namespace game
