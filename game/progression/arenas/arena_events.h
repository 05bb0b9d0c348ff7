#pragma once
// What the arenas tell through the EventsManager.

namespace game {

// The player has won a duel.
struct GameWonEvent {};

}  // namespace game
