#pragma once
// A request is an effect attribute that somebody adds to a store. Its handler carries it out and removes it, at once or
// when the work is over. While it is present, the store takes no second request of its kind.

#include "engine/base/register.h"
#include "engine/tasks/task.h"
#include "game/core/attributes/attribute_handler.h"
#include "game/figures/effects.h"

namespace game {

template <class TRequest>
class RequestHandler : public AttributeHandler {
    REFLECTED_TEMPLATE(RequestHandler, AttributeHandler)
protected:
    // The work begins inside the addition of the request.
    virtual Task<> CarryOut() = 0;

    // A request that came while nobody listened, such as to a hidden device, would block all later ones.
    void OnEnable() override {
        AttributeHandler::OnEnable();
        if (HasAnyEffect<TRequest>(*_attributable)) Serve().Forget();
    }
    void HandleAttributeAdding(const Type& tag, Attribute& attribute) override {
        if (IsEffect<TRequest>(tag, attribute)) Serve().Forget();
    }
    void RemoveRequest() {
        if (_attributable) _attributable->RemoveAttribute<EffectsTag, TRequest>();
    }

private:
    // A request that failed is removed too, or it would block all later ones. Whoever cancels the work removes it.
    Task<> Serve() {
        try {
            co_await CarryOut();
        } catch (const std::exception&) {
            RemoveRequest();
            throw;
        }
        RemoveRequest();
    }
};

}  // namespace game
