#pragma once
// An asset is authored data that has a file of its own, such as a config or one of its entries. Content loads it by
// name, once, and all that refer to it share it. Keep hold of one with Ref.
#include <string>
#include <string_view>

#include "engine/base/object.h"

namespace engine {

class Asset : public Object {
    REFLECTED(Asset, Object)
public:
    // "configs/items" for content/configs/items.json; empty for one that code has made.
    const std::string& GetPath() const { return _path; }
    // The end of the path: "items".
    std::string_view GetName() const { return std::string_view(_path).substr(_path.rfind('/') + 1); }

private:
    friend class Content;
    std::string _path;
};

}  // namespace engine
