#include "engine/base/format.h"
#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "game/samples/tournament/leaderboard_profile.h"
#include "game/ui/buttons/button.h"

namespace game {

// The sample starts the older tournament and shows its board. Its button gives the player cups and settles what is due.
class TournamentSample : public Component {
    REFLECTED(TournamentSample, Component)
    static void Describe(Fields<TournamentSample>& fields) {
        FIELDS(_tournament, _row, _rows, _status, _winButton, _cupsPerWin);
    }

    void OnEnable() override { StartSequence(Open()); }

    Task<> Open() {
        co_await _tournament->Initialize();
        ShowBoard();
        WhileEnabled(_winButton->OnButtonClick.Subscribe([this](Button&) { StartSequence(Win()); }));
    }

    Task<> Win() {
        co_await _tournament->TrySettleFromNetwork({});
        _tournament->IncrementPlayerCups(_cupsPerWin);
        ShowBoard();
    }

    void ShowBoard() {
        const std::vector<Legacy::LeaderboardEntry> board = _tournament->GetBoard();
        while (_profiles.size() < board.size())
            _profiles.emplace_back(
                SceneObject::Instantiate(*_row, _rows.Get()).GetComponent<Legacy::LeaderboardProfile>());
        for (size_t i = 0; i < board.size(); ++i) _profiles[i]->Set(board[i], static_cast<int32_t>(i) + 1);

        const TimeSpan left = _tournament->GetTimeLeftUtc();
        _status->SetText(
            Format("Rank {0}, {1}d {2}h left", _tournament->GetPlayerRank(), left.GetDays(), left.GetHours()));
    }

    Ref<Legacy::TournamentCore> _tournament;
    Ref<SceneObject> _row, _rows;  // the template of a row, and the parent of its copies
    Ref<Label> _status;
    Ref<Button> _winButton;
    int32_t _cupsPerWin = 25;
    std::vector<Ref<Legacy::LeaderboardProfile>> _profiles;
};
REGISTER(TournamentSample)

}  // namespace game
