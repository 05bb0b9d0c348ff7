#pragma once

namespace game {

// Adds up the time that its owner ticks it with.
struct StopWatch {
    float Time = 0;  // seconds
    bool IsActive = true;

    void Tick(float seconds) {
        if (IsActive) Time += seconds;
    }
    bool Check(float limit) const { return limit <= Time; }
    void Pause() { IsActive = false; }
    void Resume() { IsActive = true; }
    void Reset() { Time = 0; }  // goes on running if it was
};

}  // namespace game
