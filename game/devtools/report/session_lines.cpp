/*
 * Holds log lines in two stages: new ones wait in a queue, and GetText stamps them and appends
 * them to one long text. The lengths kept beside the text let the oldest line be dropped without a
 * search.
 */
#include "game/devtools/report/session_lines.h"

#include "engine/base/format.h"
#include "game/devtools/report/masking.h"

namespace game {

// Returns the local time in the form "[2026-03-01 14:05:09.042 +03:00] ".
static std::string GetStamp(DateTime utc, const TimeZone& zone) {
    const TimeSpan offset = zone.GetOffset(utc);
    const DateTime local = utc + offset;
    // The sign comes from the whole offset, because half an hour west has 0 hours and would lose
    // its minus: "-00:30".
    return Format("[{0:D4}-{1:D2}-{2:D2} {3:D2}:{4:D2}:{5:D2}.{6:D3} {7}{8:D2}:{9:D2}] ", local.GetYear(),
                  local.GetMonth(), local.GetDay(), local.GetHour(), local.GetMinute(), local.GetSecond(),
                  local.GetMillisecond(), offset < TimeSpan() ? "-" : "+", std::abs(offset.GetHours()),
                  std::abs(offset.GetMinutes()));
}

void SessionLines::DropOldest() {
    // There must be at least one line. Lines in the text are older than those in the queue, so the
    // queue is touched only when the text has none.
    if (_lengths.empty()) return _newLines.pop_front();
    _droppedLength += _lengths.front();
    _lengths.pop_front();
}

const std::string& SessionLines::GetText(const TimeZone& zone) {
    // Dropped lines are cut off here in one go, since each erasure moves the rest of the text.
    _text.erase(0, std::exchange(_droppedLength, 0));
    for (const Line& line : std::exchange(_newLines, {})) {
        const size_t start = _text.size();
        if (line.lacksStamp) _text += GetStamp(line.time, zone);
        _text.append(line.lacksStamp ? WithoutHomeFolder(line.text) : line.text).push_back('\n');
        // The length includes the stamp and the line break, so that a later drop removes exactly
        // this line.
        _lengths.push_back(_text.size() - start);
    }
    return _text;
}

}  // namespace game
