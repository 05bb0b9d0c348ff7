/*
 * Builds the readable block of a support report from the player's progress and the publisher's
 * current configuration. The managers supply the numbers, and the configuration supplies the ids
 * of tests, cohorts and segments. Those ids are looked up in name tables that are read from data
 * and checked for duplicate tests after reading. An id without a name is still printed, so a gap
 * in the tables does not hide it.
 */
#include "game/devtools/report/project_specific_report_data.h"

#include <algorithm>
#include <set>

#include "engine/base/format.h"
#include "engine/base/register.h"
#include "engine/base/strings.h"
#include "game/items/equipment/equipments_manager.h"
#include "game/progression/arenas/arena_manager.h"
#include "game/progression/levels/progress_manager.h"
#include "game/publisher_sdk/kelvara_tessik.h"

namespace game {

// Returns the name, or "Unknown <kind> (<id>)" when there is none.
static std::string GetName(const std::string* name, std::string_view kind, std::string_view id) {
    return name && !IsBlank(*name) ? std::string(Trim(*name)) : Format("Unknown {0} ({1})", kind, id);
}

REGISTER(ProjectSpecificReportData)
void ProjectSpecificReportData::AbTestReportMapping::Describe(Fields<AbTestReportMapping>& fields) {
    FIELDS(_id, _name, _groupsById);
}
void ProjectSpecificReportData::Describe(Fields<ProjectSpecificReportData>& fields) {
    FIELDS(_abTests, _segmentNamesById);
}

void ProjectSpecificReportData::AfterRead() {
    if (!HasUniqueAbTestIds()) throw FormatError("two of the _abTests have the same _id");
}

bool ProjectSpecificReportData::HasUniqueAbTestIds() const {
    std::set<std::string_view> ids;
    return std::ranges::all_of(_abTests, [&](const AbTestReportMapping& test) {
        // Blank ids may repeat, because GetAbTestsDisplayText never looks one up. Ids are compared
        // without outer spaces, so "7" and "7 " count as duplicates.
        return IsBlank(test._id) || ids.insert(Trim(test._id)).second;
    });
}

// Each manager is optional, and a missing one yields 0. The league index counts from zero, so
// index 0 is shown as arena 1.
std::string ProjectSpecificReportData::GetStringForReport() const {
    std::string text = Format("Матчей: {0}\n", _arenaManager ? _arenaManager->GetTotalGames(GameResult::Total) : 0);
    text += Format("Арена: {0}\n", _arenaManager ? _arenaManager->SelectedLeagueIndex() + 1 : 0);
    text += Format("Уровень игрока: {0}\n", _progressManager ? _progressManager->LastRewardedLevel() + 1 : 0);
    text += Format("Сила игрока: {0}\n\n", _equipmentsManager ? _equipmentsManager->GetPlayerPower() : 0);

    std::shared_ptr<const KelvaraConfig> config = OrvantaManager::GetConfigurationManager().GetCurrentConfig();
    // An empty configuration stands in for a missing one, so that the lists below can be read
    // without a null check.
    if (!config) config = Make<KelvaraConfig>();
    return text + "A/B tests:\n" + GetAbTestsDisplayText(config->AbTestIdsToList, config->CohortIdsToList) +
           "\n\nSegments:\n" + GetDisplayNames(config->SegmentIds) + "\n";
}

std::string ProjectSpecificReportData::GetAbTestsDisplayText(const std::vector<std::string>& abTestIds,
                                                             const std::vector<std::string>& cohortIds) const {
    std::vector<std::string> lines;
    for (size_t index = 0; index < abTestIds.size(); ++index) {
        const std::string_view id = Trim(abTestIds[index]);
        if (id.empty()) continue;
        const AbTestReportMapping* mapping = FindAbTest(id);
        // The index counts skipped blank tests too, which keeps the lists parallel: with tests a,
        // blank, b and cohorts 1, 2, 3, test b gets cohort 3. A cohort list that is too short
        // gives "Unknown group".
        const std::string_view cohortId = index < cohortIds.size() ? Trim(cohortIds[index]) : "";
        lines.push_back("• " + GetName(mapping ? &mapping->_name : nullptr, "A/B test", id) +
                        "\n  Group: " + GetCohortName(mapping, cohortId));
    }
    return lines.empty() ? "-" : Join(lines, "\n");
}

// The result points into _abTests and is valid only while that list stays unchanged. It is null
// when no id matches exactly.
auto ProjectSpecificReportData::FindAbTest(std::string_view id) const -> const AbTestReportMapping* {
    const auto found = std::ranges::find(_abTests, id, &AbTestReportMapping::_id);
    return found == _abTests.end() ? nullptr : &*found;
}

std::string ProjectSpecificReportData::GetCohortName(const AbTestReportMapping* mapping, std::string_view cohortId) {
    if (cohortId.empty()) return "Unknown group";
    // Without a mapping the cohort's id is still shown: cohort 3 becomes "Unknown group (3)".
    return GetName(mapping ? mapping->_groupsById.Find(cohortId) : nullptr, "group", cohortId);
}

std::string ProjectSpecificReportData::GetDisplayNames(std::string_view segmentIds) const {
    std::vector<std::string> lines;
    // Blank pieces are skipped, so "12, ,7" gives two lines, for 12 and then 7.
    for (const std::string_view piece : Split(segmentIds, ','))
        if (const std::string_view id = Trim(piece); !id.empty())
            lines.push_back("• " + GetName(_segmentNamesById.Find(id), "segment", id));
    return Join(lines, "\n");
}

}  // namespace game
