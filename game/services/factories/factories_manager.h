#pragma once
// Where the factories are: void Construct(FactoriesManager& factories) { _vfx = &factories.GetFactory<VFXFactory>(); }
#include <stdexcept>
#include <string>
#include <vector>

#include "game/services/factories/abstract_factory_config.h"

namespace game {

class FactoriesConfig : public Asset {
    REFLECTED(FactoriesConfig, Asset)
    static void Describe(Fields<FactoriesConfig>& fields);

public:
    const std::vector<Ref<AbstractFactoryConfig>>& Factories() const { return _factories; }
    // Returns the one of exactly this class, and throws when there is none.
    template <class TFactory>
    TFactory& GetFactory() const {
        for (const auto& factory : _factories)
            if (&factory->GetType() == &TypeOf<TFactory>()) return static_cast<TFactory&>(*factory);
        throw std::runtime_error("No factory available with type game." + std::string(TypeOf<TFactory>().name));
    }

private:
    std::vector<Ref<AbstractFactoryConfig>> _factories;
};

class FactoriesManager : public Object {
    REFLECTED(FactoriesManager, Object)
public:
    template <class TFactory>
    TFactory& GetFactory() const {
        return _config->GetFactory<TFactory>();
    }

private:
    void Construct(Needs needs, Container& container);

    FactoriesConfig* _config = nullptr;
};

}  // namespace game
