#pragma once
// Conditions on what the player has done and reached.
#include "game/config/condition.h"
#include "game/tokens/tokens_config.h"

namespace game {

class OffersConfig;
class TokensManager;

class TokenCondition : public ValueCondition {
    REFLECTED(TokenCondition, ValueCondition)
    static void Describe(Fields<TokenCondition>& fields);

public:
    const TokenRef& TokenId() const { return _tokenId; }

protected:
    TokensManager& GetTokens() const { return *_tokensManager; }

private:
    void Construct(TokensManager& tokensManager) { _tokensManager = &tokensManager; }

    TokenRef _tokenId;
    TokensManager* _tokensManager = nullptr;
};

// The player holds so many of the token.
class ContainTokenCondition : public TokenCondition {
    REFLECTED(ContainTokenCondition, TokenCondition)
protected:
    int ReadValue() const override;
    void Listen() override;
};

// The token is registered so many times from now on.
class RegisterTokenCondition : public TokenCondition {
    REFLECTED(RegisterTokenCondition, TokenCondition)
protected:
    void Listen() override;
};

// What unlocks a cosmetic item. Once it is unlocked it stays so.
class UnlockItemCondition : public ContainTokenCondition {
    REFLECTED(UnlockItemCondition, ContainTokenCondition)
    static void Describe(Fields<UnlockItemCondition>& fields);

public:
    enum class Unlock { Purchase, WatchADS, GameActions };

    Unlock UnlockType() const { return _unlockType; }
    // The offer that registers the token; 0 for game actions.
    const UIDRef<OffersConfig>& OfferId() const { return _offerId; }

private:
    Unlock _unlockType = Unlock::Purchase;
    UIDRef<OffersConfig> _offerId;
};

}  // namespace game
