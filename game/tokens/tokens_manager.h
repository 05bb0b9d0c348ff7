#pragma once
// A token is a named, saved counter of something that the player has done or reached:
//
//     _tokensManager->RegisterToken(Constants::HeadShot);
//     if (_tokensManager->GetTokenAmount(Constants::GetRocketTokenId) > 0) ...
#include "engine/base/event.h"
#include "engine/scene/container.h"
#include "game/core/purchase_state.h"
#include "game/tokens/tokens_config.h"

namespace game {

class DatabaseManager;

class TokensManager : public Object, public IInitializable, public IPurchaseState {
    REFLECTED(TokensManager, Object, IInitializable, IPurchaseState)
public:
    // These events pass the size of the change, not the new total.
    Event<const TokenRef&, int> OnTokenRegistered;
    Event<const TokenRef&, int> OnTokenUnregistered;

    int GetTokenAmount(const TokenRef& token) const;  // 0 when it isn't held

    // Tokens that the config doesn't list are ignored.
    void RegisterToken(const TokenRef& token, int amount = 1);
    // The token is removed when its amount falls below 1.
    void UnregisterToken(const TokenRef& token, int amount = 1);
    // Removes the token whatever its amount. It raises no event, and is saved only with the next change.
    void RemoveToken(const TokenRef& token) { _register->Remove(token); }

    std::string CapturePurchaseState() const override;
    void RestorePurchaseState(std::string_view state) override;  // raises no event

    void Initialize() override;

private:
    void Construct(Needs needs) { needs(_tokensConfig, _databaseManager); }
    void ProvideTokensRegisterToDatabase() const;

    const TokensConfig* _tokensConfig = nullptr;
    DatabaseManager* _databaseManager = nullptr;
    std::shared_ptr<TokensRegister> _register = std::make_shared<TokensRegister>();
};

}  // namespace game
