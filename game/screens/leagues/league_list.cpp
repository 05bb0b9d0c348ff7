/*
 * Lists all leagues anew each time the controller is enabled, and scrolls to the player's current
 * one. The old entries are released, the new ones are loaded one after another, and each
 * LeagueView fills itself. Centring comes last, since every added entry can change the height of
 * the content.
 */
#include "game/screens/leagues/league_list.h"

#include <algorithm>
#include <ranges>

#include "engine/base/format.h"
#include "engine/base/register.h"
#include "engine/ui/ui.h"
#include "game/core/attributes/tags.h"
#include "game/core/localization/localization.h"
#include "game/items/sprite_attributes.h"
#include "game/progression/levels/progress_manager.h"
#include "game/progression/opponent_profiles/icon_hub.h"
#include "game/services/assets/assets_manager.h"

namespace game {

REGISTER(LeagueView)
void LeagueView::Describe(Fields<LeagueView>& fields) {
    FIELDS(_leagueBackground, _leagueIcon, _leagueCardBonus, _leagueNameText, _playerAvatar);
}

void LeagueView::SetView(const LeagueData& league) {
    _leagueIcon->SetSprite(GetLeagueIcon(league));
    _leagueBackground->SetSprite(league.GetValue<StaticsTag, SmallIconAttribute>().Get());
    _leagueNameText->SetText(GetLeagueName(league));
    _leagueCardBonus->SetText(Localization::GetTranslation("Leagues.DropBonus") + " " +
                              Format("<color=#FFD700>+{0}%</color>", GetLeagueBonusPercent(league)));
    // The avatar image is optional, so an entry may do without it.
    if (_playerAvatar) _playerAvatar->SetSprite(Legacy::IconHub::GetAvatar(_progressManager->AvatarId()));
}

// ---- LeagueLeaguesController

REGISTER(LeagueLeaguesController)
void LeagueLeaguesController::Describe(Fields<LeagueLeaguesController>& fields) {
    FIELDS(_leaguePrefab, _currentLeaguePrefab, _leaguesScrollRect);
}

void LeagueLeaguesController::OnEnable() { GenerateLeaguesList(UntilDisabled()).Forget(); }

Task<> LeagueLeaguesController::GenerateLeaguesList(CancelToken token) {
    for (const auto& entry : std::exchange(_entries, {}))
        if (entry) entry->Release();

    Ref<RectTransform> current;
    // The league that the manager lists last comes first here.
    for (const auto& league : std::views::reverse(_leaguesManager->GetAllLeaguesData())) {
        const bool isCurrent = league.get() == _leaguesManager->GetCurrentLeagueData();
        LeagueView* const entry = co_await _assetsManager->GetAsset(isCurrent ? _currentLeaguePrefab : _leaguePrefab);
        // The entry isn't in _entries yet, so the next rebuild wouldn't release it.
        if (token.IsCancelled()) co_return entry->Release();
        _entries.emplace_back(entry);
        // An entry from the pool may have kept its old place in this list.
        entry->GetObject().SetSiblingIndex(std::numeric_limits<int>::max());
        entry->SetView(*league);
        if (isCurrent) current = Cast<RectTransform>(&entry->GetTransform());
    }
    CenterOnItem(current.Get());
}

void LeagueLeaguesController::CenterOnItem(const RectTransform* target) const {
    if (!target || !_leaguesScrollRect || !_leaguesScrollRect->GetContent()) return;
    ScrollView& list = *_leaguesScrollRect;
    // The new entries must be laid out before anything is measured, or the corners below would be
    // out of date.
    Ui::Current().Update();
    Ui::Current().layout.Rebuild(*list.GetContent());
    Ui::Current().Update();
    list.StopMovement();

    const RectTransform& viewport = list.GetViewport();
    const auto corners = list.GetContent()->GetWorldCorners();
    const float contentHeight = viewport.ToLocal(corners[1]).y - viewport.ToLocal(corners[0]).y;
    const float scrollable = contentHeight - viewport.GetSize().y;
    // Content that fits has nothing to scroll, and the division below needs a positive value.
    // Position 1 is the top.
    if (scrollable <= 0) return list.SetNormalizedPosition(Axis::Vertical, 1);

    const float targetY = viewport.ToLocal(target->ToWorld({target->GetRect().GetCenter(), 0})).y;
    const float offset = targetY - viewport.GetRect().GetCenter().y;
    // An item above the centre has a positive offset and raises the position. With 2000 to scroll,
    // an item 500 above the centre and a position of 0.4, the result is 0.25 + 0.4 = 0.65. The
    // clamp stops the list at its ends, where an item can't be centred.
    list.SetNormalizedPosition(Axis::Vertical,
                               std::clamp(offset / scrollable + list.GetNormalizedPosition().y, 0.f, 1.f));
}

}  // namespace game
