#pragma once
// A formula node that reads a number of a service:
//
//     class GetTotalLevel : public ServiceNumber<&ProgressManager::CurrentLevel> {
//         REFLECTED(GetTotalLevel, ServiceNumber)
//     };
#include "engine/base/register.h"
#include "game/core/formulas/formula.h"

namespace game {

template <auto Read, class = decltype(Read)>
class ServiceNumber;

template <auto Read, class Number, class Service>
class ServiceNumber<Read, Number (Service::*)() const> : public FormulaNode {
    REFLECTED_TEMPLATE(ServiceNumber, FormulaNode)
public:
    float GetValue(const FormulaScope&, std::span<const float>) const override {
        return static_cast<float>((_service->*Read)());
    }

private:
    void Construct(Needs needs) { needs(_service); }

    const Service* _service = nullptr;
};

}  // namespace game
