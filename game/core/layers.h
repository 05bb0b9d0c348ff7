#pragma once
// Layers of scene objects that mean something to the game. Content writes their numbers. Layer 2 is for what rays pass
// (engine/physics/physics_world.h).

namespace game {

inline constexpr int UiLayer = 5;     // widgets that code creates
inline constexpr int CoverLayer = 6;  // what fighters hide behind
inline constexpr int BodyLayer = 7;   // the fighters' hit boxes; no shot goes further
inline constexpr int BtnLayer = 12;   // "btn": a press on one of these buttons doesn't take hold of the pages below it

}  // namespace game
