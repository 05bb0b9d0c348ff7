#pragma once
// Conditions on what the player has done and reached.
#include "game/core/conditions/condition.h"
#include "game/tokens/tokens_config.h"

namespace game {

class TokensManager;

class TokenCondition : public ValueCondition {
    REFLECTED(TokenCondition, ValueCondition)
    static void Describe(Fields<TokenCondition>& fields);

public:
    const TokenRef& TokenId() const { return _tokenId; }

protected:
    TokensManager& GetTokens() const { return *_tokensManager; }

private:
    void Construct(Needs needs) { needs(_tokensManager); }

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

// The token is registered so many times from now on. Another token may count as well.
class RegisterTokenCondition : public TokenCondition {
    REFLECTED(RegisterTokenCondition, TokenCondition)
    static void Describe(Fields<RegisterTokenCondition>& fields);

protected:
    void Listen() override;

private:
    TokenRef _otherTokenId;  // may be unset
};

}  // namespace game
