#pragma once
// The tokens that there are. A token stands for something that the player has done or reached: a head shot, a step of a
// tutorial, an unlocked arena.
#include "game/core/base_config_with_ids.h"

namespace game {

class Token : public AttributableScriptableData {
    REFLECTED(Token, AttributableScriptableData)
};

class TokensConfig;
using TokenRef = UIDRef<TokensConfig>;
// How often each token is held.
using TokensRegister = Map<TokenRef, int>;

class TokensConfig : public BaseConfigWithIds<Token> {
    REFLECTED(TokensConfig, BaseConfigWithIds<Token>)
    static void Describe(Fields<TokensConfig>& fields);

public:
    const std::string& TokensDatabaseKey() const { return _tokensDatabaseKey; }
    // Of a new player.
    const TokensRegister& DefaultTokensRegister() const { return _defaultTokensRegister; }

private:
    std::string _tokensDatabaseKey;
    TokensRegister _defaultTokensRegister;
};

// ---- entries that name a token

class TokenAttribute : public Attribute {
    REFLECTED(TokenAttribute, Attribute)
    static void Describe(Fields<TokenAttribute>& fields);

public:
    const TokenRef& TokenId() const { return _tokenId; }
    void SetTokenId(const TokenRef& token);  // tells when it is another one

    void SetInstance(const Attribute& other) override;  // tells nobody
    bool Equals(const Attribute& other) const override { return this == &other; }

private:
    TokenRef _tokenId;
};

ATTRIBUTE(TokenIdAttribute, TokenAttribute)          // of an item: registered when it is granted; of an offer: opens it
ATTRIBUTE(CompleteTokenIdAttribute, TokenAttribute)  // of an offer: registered when its time is over

}  // namespace game
