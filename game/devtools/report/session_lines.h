#pragma once
#include <deque>
#include <string>

#include "engine/base/date_time.h"
#include "game/names.h"

namespace game {

// The lines of a session's log as one text, which takes less memory than thousands of short ones. The oldest line can be
// dropped at any time.
class SessionLines {
public:
    // Most lines come in the middle of a frame. So a line gets its time stamp, and loses the path of the home folder, only
    // when the text is asked for.
    struct Line {
        std::string text;
        DateTime time;  // in UTC
        bool lacksStamp = false;
    };

    void Add(Line line) { _newLines.push_back(std::move(line)); }
    void DropOldest();
    size_t GetCount() const { return _lengths.size() + _newLines.size(); }
    const std::string& GetText(const TimeZone& zone);

private:
    std::string _text;
    std::deque<size_t> _lengths;  // of the lines in the text
    size_t _droppedLength = 0;    // how much at the start of the text belongs to lines that have been dropped
    std::deque<Line> _newLines;   // those that are not in the text yet
};

}  // namespace game
