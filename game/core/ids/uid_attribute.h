#pragma once
#include "game/core/attributes/attribute.h"
#include "game/core/ids/uid.h"

namespace game {

// The id of an entry or a record, in its StaticsTag group.
class UIDAttribute : public Attribute {
    REFLECTED(UIDAttribute, Attribute)
    static void Describe(Fields<UIDAttribute>& fields);

public:
    UIDAttribute() : _dataId(UID::NewRandom()) {}
    explicit UIDAttribute(UID id) : _dataId(std::move(id)) {}
    explicit UIDAttribute(int32_t id) : UIDAttribute(UID::FromId(id)) {}
    explicit UIDAttribute(std::string_view name) : UIDAttribute(UID::FromString(name)) {}

    const UID& Value() const { return _dataId; }
    // These raise no event, because an id is set before anyone listens.
    void SetValue(UID id) { _dataId = std::move(id); }
    void SetValue(int32_t id) { _dataId = UID::FromId(id); }
    void SetIdName(std::string_view name) { _dataId.SetName(name); }
    void GenerateNewId(std::string_view name = UID::UnnamedName) { _dataId = UID::NewRandom(name); }
    void GenerateFixeIdFromString(std::string_view name) { _dataId = UID::FromString(name); }

    // Tells with the attribute that the id comes from.
    void SetInstance(const Attribute& other) override;
    // Sets tell apart attributes with different ids; stores know one for each class.
    int32_t GetHashCode() const override { return _dataId.Id(); }

private:
    UID _dataId;
};

}  // namespace game
