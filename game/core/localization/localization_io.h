#pragma once
// Loads the localization data and selects the sheet in use. The game itself never switches sheets; authoring tools do.
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/event.h"
#include "game/core/localization/localization_data.h"

namespace game {

class LocalizationIO : public Object {
    REFLECTED(LocalizationIO, Object)
public:
    static constexpr std::string_view FileName = "LocData";
    static LocalizationData* Data();  // none when the content has no such file
    static bool HasData() { return Data() && !Data()->sheetVersions.empty(); }
    static const LocalizationSheet* Sheet() { return Data() ? Data()->SelectedSheet() : nullptr; }

    static std::vector<std::string> GetSheetNames();
    static int SheetIndexOf(std::string_view name);  // -1 when there is none
    static void SelectSheet(int index);              // An index without a sheet is ignored.
    static const Event<>& sheetChanged() { return Current()._sheetChanged; }

private:
    static LocalizationIO& Current();

    Ref<LocalizationData> _data;
    Event<> _sheetChanged;
};

}  // namespace game
