/*
 * Copies log messages into a short list that a label can show, and measures frames for a second
 * label. Messages may arrive on any thread, so Add and both getters hold the same mutex.
 * LogOverlay polls the line count on each update and fetches the text only when the count has
 * moved.
 */
#include "game/devtools/debug_console.h"

#include <algorithm>

#include "engine/application.h"
#include "engine/base/clock.h"
#include "engine/base/format.h"
#include "engine/base/register.h"
#include "engine/scene/container.h"
#include "engine/ui/label.h"
#include "game/services/scene_data/data_manager.h"

namespace game {

REGISTER(DebugConsole)

void DebugConsole::Start() { Application::Current().container->GetOrRegister<DebugConsole>(); }
DebugConsole* DebugConsole::Find() { return Application::Current().container->Find<DebugConsole>(); }

// The listener is the last member, so the mutex and the lines exist before a message can arrive.
DebugConsole::DebugConsole()
    : _listener(Application::Current().log->Listen([this](const LogMessage& message) { Add(message); })) {}

void DebugConsole::Add(const LogMessage& message) {
    const bool isProblem = message.level != LogLevel::Info;
    const char* mark = message.level == LogLevel::Warning ? "WARNING  " : isProblem ? "ERROR  " : "";
    const std::lock_guard lock(_mutex);
    _lines.push_front(mark + message.text.substr(0, LongestLine));
    if (_lines.size() > KeptLines) _lines.pop_back();
    // The count goes on after the deque is full at 60 lines, so the overlay still notices a new
    // line.
    ++_lineCount;
}

std::string DebugConsole::GetText() const {
    const std::lock_guard lock(_mutex);
    std::string text;
    for (const std::string& line : _lines) text += line + '\n';
    return text;
}

int64_t DebugConsole::GetLineCount() const {
    const std::lock_guard lock(_mutex);
    return _lineCount;
}

REGISTER(LogOverlay)
void LogOverlay::Describe(Fields<LogOverlay>& fields) { FIELDS(_label); }

void LogOverlay::OnUpdate() {
    const DebugConsole* console = DebugConsole::Find();
    if (!console || console->GetLineCount() == _shownLineCount) return;
    // The count is read before the text. A line logged between the two shows now and causes one
    // more refresh; the other order could miss it.
    _shownLineCount = console->GetLineCount();
    _label->SetReadsTags(false);
    _label->SetText(console->GetText());
}

REGISTER(FrameCounter)
void FrameCounter::Describe(Fields<FrameCounter>& fields) { FIELDS(_label); }

void FrameCounter::Construct(DataManager& dataManager) { dataManager.SetData(Id, this); }

void FrameCounter::OnUpdate() {
    constexpr float PeriodSeconds = 0.5f;
    const float frame = Clock::Current().GetUnscaledDelta();
    ++_frames;
    _seconds += frame;
    _longestFrame = std::max(_longestFrame, frame);
    if (_seconds < PeriodSeconds) return;
    // With 30 frames in 0.5 seconds this shows 60 fps.
    _label->SetText(Format("{0:0} fps, {1:0} ms", _frames / _seconds, _longestFrame * 1000));
    _frames = 0;
    _seconds = _longestFrame = 0;
}

}  // namespace game
