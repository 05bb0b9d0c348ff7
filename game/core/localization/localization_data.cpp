/*
 * Merges authored text sheets and turns them into a table that is looked up by language and key.
 * When the data has been read, AfterRead completes each sheet with the rows of its folder and then
 * builds a LocalizationSet from it as a check. The set turns rows, which hold one text per
 * language, into one map from key to text for each language.
 */
#include "game/core/localization/localization_data.h"

#include <algorithm>
#include <cctype>

#include "engine/base/format.h"
#include "engine/base/json.h"
#include "engine/base/register.h"
#include "engine/content/content.h"

namespace game {

REGISTER(LocalizationTable)
REGISTER(LocalizationData)

void LocalizationRow::Describe(Fields<LocalizationRow>& fields) {
    fields("key", &LocalizationRow::key)("translations", &LocalizationRow::translations);
}
void LocalizationSheet::Describe(Fields<LocalizationSheet>& fields) {
    fields("name", &LocalizationSheet::name)("languageCodes", &LocalizationSheet::languageCodes);
    fields("translationRows", &LocalizationSheet::translationRows)("rowsFolder", &LocalizationSheet::rowsFolder);
}
void LocalizationTable::Describe(Fields<LocalizationTable>& fields) { FIELDS(rows); }
void LocalizationData::Describe(Fields<LocalizationData>& fields) { FIELDS(selectedSheetIndex, sheetVersions); }

void LocalizationData::AfterRead() {
    // Data without sheets passes. With sheets, the default index of -1 fails here.
    if (!sheetVersions.empty() && !SelectedSheet()) throw FormatError("no sheet is selected");
    for (LocalizationSheet& sheet : sheetVersions) {
        // Must come before the check below, so that a key that stands both in the sheet and in a
        // table is found as a duplicate.
        if (!sheet.rowsFolder.empty())
            for (const LocalizationTable* table : Content::LoadAll<LocalizationTable>(sheet.rowsFolder))
                for (const auto& [key, translations] : table->rows)
                    sheet.translationRows.push_back({key, translations});
        const LocalizationSet checked(sheet);  // so that the content check reports its mistakes
    }
}

const LocalizationSheet* LocalizationData::SelectedSheet() const {
    if (selectedSheetIndex < 0 || sheetVersions.empty()) return nullptr;
    // With 3 sheets, index 7 gives min(7, 2) = 2. Negative indexes have to be turned away first:
    // as a size_t, -1 would be huge and select the last sheet.
    return &sheetVersions[std::min<size_t>(selectedSheetIndex, sheetVersions.size() - 1)];
}

LocalizationSet::LocalizationSet(const LocalizationSheet& sheet) {
    for (size_t column = 0; column < sheet.languageCodes.size(); ++column) {
        std::string code = sheet.languageCodes[column];
        // Done before the duplicate test, so that "en" and "EN" count as one language.
        for (char& letter : code) letter = static_cast<char>(std::toupper(static_cast<unsigned char>(letter)));
        if (languages.Contains(code)) throw FormatError(Format("the language {0} occurs twice", code));
        auto& translations = languages[code].translations;
        for (const LocalizationRow& row : sheet.translationRows) {
            if (translations.Contains(row.key)) throw FormatError(Format("the key {0} occurs twice", row.key));
            // With the codes EN and DE, a row with one text fails at column 1. Surplus texts are
            // ignored.
            if (column >= row.translations.size()) throw FormatError(Format("{0} has no text in {1}", row.key, code));
            translations[row.key] = row.translations[column];
        }
    }
}

}  // namespace game
