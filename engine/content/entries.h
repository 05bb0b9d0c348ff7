#pragma once
// A list or a map that many people add to is gathered from a folder, so that each area or entry has a file of its own.
// The config writes the folder and the name of a section in place of the list or map:
//
//     { "type": "DevicesFactory", "_deviceContracts": "configs/items/*#devices" }
//
// A file anywhere below that folder has one section for each config that it adds to:
//
//     { "type": "Entries",
//       "items": { "Sparrow": { "template": "Rifle" } },
//       "devices": { "Sparrow": { "_assetReference": "weapons/rifle_rare" } } }
//
// The files are read in the alphabetical order of their paths ("_templates" comes before "armour"), and each from top to
// bottom. Entries whose order matters belong in one file. A key that two files use is a mistake, and so is a section that
// no config gathers.
//
// A class allows it for a field with fields("_name", &Class::_name, Use::Authored, &Gathered). The "components" and the
// "children" of a template can always be gathered.
#include <functional>
#include <string>
#include <vector>

#include "engine/base/map.h"
#include "engine/base/serializer.h"
#include "engine/content/asset.h"

namespace engine {

// Reads a list, or a map with names as its keys, that is either written in place or gathered.
extern const JsonConverter& Gathered;

// For other converters. `read` is called once with `reader` when the next value is written in place, and else once for
// each gathered section with the reader of its file. All these readers last until the function returns.
void ReadGathered(ObjectReader& reader, const std::function<void(ObjectReader&)>& read);

// One file of a gathered folder. It keeps its text, because only the configs know what the sections mean.
class Entries : public Asset {
    REFLECTED(Entries, Asset)
public:
    // The sections that no config has gathered so far.
    std::vector<std::string> GetUnusedSections() const;

private:
    friend class ContentReader;

    std::string _text;
    Map<std::string, bool> _isGathered;  // by the name of the section
};

}  // namespace engine
