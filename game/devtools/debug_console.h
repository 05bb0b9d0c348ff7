#pragma once
// Testers see the log and the frame rate on the device itself, once the cheat menu is unlocked.
#include <deque>
#include <mutex>
#include <string>

#include "engine/base/log.h"
#include "engine/scene/component.h"
#include "game/names.h"

namespace engine {
class Label;
}

namespace game {

class DataManager;

// The console keeps the last lines of the log, from the moment it is started.
class DebugConsole : public Object {
    REFLECTED(DebugConsole, Object)
public:
    static void Start();
    static DebugConsole* Find();  // Returns null until it is started.

    DebugConsole();
    // Returns the kept lines, the newest first.
    std::string GetText() const;
    int64_t GetLineCount() const;  // All lines since the start count.

private:
    static constexpr size_t KeptLines = 60, LongestLine = 240;

    void Add(const LogMessage& message);

    mutable std::mutex _mutex;  // Any thread may log.
    std::deque<std::string> _lines;
    int64_t _lineCount = 0;
    std::shared_ptr<const void> _listener;
};

// The overlay shows the console's lines in a label.
class LogOverlay : public Component {
    REFLECTED(LogOverlay, Component)
    static void Describe(Fields<LogOverlay>& fields);

protected:
    void OnUpdate() override;

private:
    Ref<Label> _label;
    int64_t _shownLineCount = -1;
};

// The counter shows the frame rate and the longest frame of the last half second.
class FrameCounter : public Component {
    REFLECTED(FrameCounter, Component)
    static void Describe(Fields<FrameCounter>& fields);

public:
    static constexpr std::string_view Id = "FrameCounter";  // Its id in the DataManager.

protected:
    void OnUpdate() override;

private:
    void Construct(DataManager& dataManager);

    Ref<Label> _label;
    int _frames = 0;
    float _seconds = 0, _longestFrame = 0;
};

}  // namespace game
