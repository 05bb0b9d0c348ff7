#pragma once
// The texts of the game as they are authored: content/LocData.json and the files of content/texts/.
#include <string>
#include <vector>

#include "engine/base/map.h"
#include "engine/content/asset.h"
#include "game/names.h"

namespace game {

struct LocalizationRow {
    std::string key;
    std::vector<std::string> translations;  // in the order of the sheet's language codes

    static void Describe(Fields<LocalizationRow>& fields);
};

// A sheet is one version of the whole text table.
struct LocalizationSheet {
    std::string name;
    std::vector<std::string> languageCodes;  // upper case, such as "EN"
    std::vector<LocalizationRow> translationRows;
    std::string rowsFolder;  // The rows of every LocalizationTable in this folder are appended when the sheet is read.

    static void Describe(Fields<LocalizationSheet>& fields);
};

// A table holds the rows of one area of the game, so that no file grows long.
class LocalizationTable : public Asset {
    REFLECTED(LocalizationTable, Asset)
    static void Describe(Fields<LocalizationTable>& fields);

public:
    Map<std::string, std::vector<std::string>> rows;  // the translations by key
};

class LocalizationData : public Asset {
    REFLECTED(LocalizationData, Asset)
    static void Describe(Fields<LocalizationData>& fields);

public:
    void AfterRead();
    // Returns none when no sheet is chosen. An index past the end selects the last sheet.
    const LocalizationSheet* SelectedSheet() const;

    int selectedSheetIndex = -1;
    std::vector<LocalizationSheet> sheetVersions;
};

struct LanguageRegistry {
    Map<std::string, std::string> translations;  // by key
};

// A set holds the texts of one sheet in the form in which they are looked up.
struct LocalizationSet {
    // Throws a FormatError for a key or code that occurs twice, and for a row that lacks a translation.
    explicit LocalizationSet(const LocalizationSheet& sheet);

    Map<std::string, LanguageRegistry> languages;  // by upper-case code, in the order of the columns
};

}  // namespace game
