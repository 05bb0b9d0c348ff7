#pragma once
#include "game/core/attribute.h"
#include "game/core/uid.h"

namespace game {

// The id of an entry or a record, in its StaticsTag group.
class UIDAttribute : public Attribute {
    REFLECTED(UIDAttribute, Attribute)
    static void Describe(Fields<UIDAttribute>& fields);

public:
    UIDAttribute() : _dataId(UID::NewRandom()) {}
    explicit UIDAttribute(UID id) : _dataId(std::move(id)) {}
    explicit UIDAttribute(int32_t id) : UIDAttribute(UID::FromId(id)) {}

    const UID& Value() const { return _dataId; }
    // Tells nobody: an id is set before anyone listens.
    void SetValue(UID id) { _dataId = std::move(id); }

    // Tells with the attribute that the id comes from.
    void SetInstance(const Attribute& other) override;
    // Sets tell apart attributes with different ids; stores know one for each class.
    int32_t GetHashCode() const override { return _dataId.Id(); }

private:
    UID _dataId;
};

}  // namespace game
