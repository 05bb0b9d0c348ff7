#pragma once
#include <string>
#include <vector>

#include "engine/base/map.h"
#include "engine/base/type.h"
#include "game/names.h"

namespace game {

class ArenaManager;
class EquipmentsManager;
class ProgressManager;

// The block of a support report that tells how far the player is and which of the publisher's tests he takes part in.
class ProjectSpecificReportData : public Object {
    REFLECTED(ProjectSpecificReportData, Object)
    static void Describe(Fields<ProjectSpecificReportData>& fields);
    void AfterRead();

public:
    std::string GetStringForReport() const;
    // The two lists are parallel: the player is in that cohort of that test.
    std::string GetAbTestsDisplayText(const std::vector<std::string>& abTestIds,
                                      const std::vector<std::string>& cohortIds) const;
    std::string GetDisplayNames(std::string_view segmentIds) const;  // The ids are separated by commas.

private:
    using Names = Map<std::string, std::string>;

    // The names by which the support knows a test and its groups.
    struct AbTestReportMapping {
        std::string _id, _name;
        Names _groupsById;
        static void Describe(Fields<AbTestReportMapping>& fields);
    };

    void Construct(Needs needs) { needs.IfThere(_arenaManager, _equipmentsManager, _progressManager); }
    const AbTestReportMapping* FindAbTest(std::string_view id) const;
    static std::string GetCohortName(const AbTestReportMapping* mapping, std::string_view cohortId);
    bool HasUniqueAbTestIds() const;

    std::vector<AbTestReportMapping> _abTests;
    Names _segmentNamesById;
    const ArenaManager* _arenaManager = nullptr;
    const EquipmentsManager* _equipmentsManager = nullptr;
    const ProgressManager* _progressManager = nullptr;
};

}  // namespace game
