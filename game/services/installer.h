#pragma once
// Adds one service to the game. Most need no code: they are a line in content/game_scope.json,
//
//     { "service": "TokensManager", "with": ["configs/tokens"] }
//
// where the service's Construct asks for a TokensConfig to get that file. Derive from it where a service is made in
// another way.
#include <vector>

#include "engine/content/asset_reference.h"
#include "game/names.h"

namespace game {

class Installer : public Object {
    REFLECTED(Installer, Object)
    static void Describe(Fields<Installer>& fields);

public:
    // The class that it adds.
    const Type* GetService() const { return _service; }
    virtual void Install(Container& container) const;

private:
    const Type* _service = nullptr;
    std::vector<AssetReference<Object>> _with;  // given to this service alone
};

}  // namespace game
