/*
 * Loads the localization data on first use and keeps it in one shared object, on which the static
 * methods work. Selecting a sheet changes the loaded data in place and then tells the listeners.
 */
#include "game/core/localization/localization_io.h"

#include <algorithm>

#include "engine/application.h"
#include "engine/base/register.h"
#include "engine/content/content.h"
#include "engine/scene/container.h"

namespace game {

REGISTER(LocalizationIO)

LocalizationIO& LocalizationIO::Current() { return Application::Current().container->GetOrRegister<LocalizationIO>(); }

LocalizationData* LocalizationIO::Data() {
    // A reference to the member, so that the loaded data is kept. While there is no file, each
    // call looks again.
    Ref<LocalizationData>& data = Current()._data;
    if (!data && Content::Contains(FileName)) data = &Content::Load<LocalizationData>(FileName);
    return data.Get();
}

std::vector<std::string> LocalizationIO::GetSheetNames() {
    std::vector<std::string> names;
    if (HasData())
        for (const LocalizationSheet& sheet : Data()->sheetVersions) names.push_back(sheet.name);
    return names;
}

int LocalizationIO::SheetIndexOf(std::string_view name) {
    const std::vector<std::string> names = GetSheetNames();
    const auto found = std::ranges::find(names, name);
    return found == names.end() ? -1 : static_cast<int>(found - names.begin());
}

// The index is set before the event is raised, so a listener that calls Sheet() gets the new one.
void LocalizationIO::SelectSheet(int index) {
    if (!HasData() || index < 0 || index >= std::ssize(Data()->sheetVersions)) return;
    Data()->selectedSheetIndex = index;
    Current()._sheetChanged.Raise();
}

}  // namespace game
