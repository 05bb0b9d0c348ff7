#pragma once
// What the player has done and reached, counted in tokens:
//
//     _tokens->RegisterToken(Constants::HeadShot);
//     if (_tokens->GetTokenAmount(Constants::GetRocketTokenId) > 0) ...
#include "engine/base/event.h"
#include "engine/scene/container.h"
#include "game/core/purchase_state.h"
#include "game/tokens/tokens_config.h"

namespace game {

class DatabaseManager;

class TokensManager : public Object, public IInitializable, public IPurchaseState {
    REFLECTED(TokensManager, Object, IInitializable, IPurchaseState)
public:
    // With the amount of this time, not the new total.
    Event<const TokenRef&, int> OnTokenRegistered;
    Event<const TokenRef&, int> OnTokenUnregistered;

    int GetTokenAmount(const TokenRef& token) const;  // 0 when it isn't held

    // Tokens that the config doesn't list are ignored.
    void RegisterToken(const TokenRef& token, int amount = 1);
    // Below 1 the token is gone.
    void UnregisterToken(const TokenRef& token, int amount = 1);
    // Whatever its amount; tells nobody, and the next change saves it.
    void RemoveToken(const TokenRef& token) { _register->Remove(token); }

    std::string CapturePurchaseState() const override;
    void RestorePurchaseState(std::string_view state) override;  // tells nobody

    void Initialize() override;

private:
    void Construct(Needs needs) { needs(_tokensConfig, _databaseManager); }
    void ProvideTokensRegisterToDatabase() const;

    const TokensConfig* _tokensConfig = nullptr;
    DatabaseManager* _databaseManager = nullptr;
    std::shared_ptr<TokensRegister> _register = std::make_shared<TokensRegister>();
};

}  // namespace game
