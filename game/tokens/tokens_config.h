#pragma once
// The tokens that there are. A token stands for something that the player has done or reached: a head shot, a step of a
// tutorial, an unlocked arena.
#include "game/core/ids/base_config_with_ids.h"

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
    // These are the tokens of a new player.
    const TokensRegister& DefaultTokensRegister() const { return _defaultTokensRegister; }

    Token* GetToken(const TokenRef& token) const { return GetData(token); }  // or none
    bool ContainToken(const TokenRef& token) const { return GetToken(token) != nullptr; }

private:
    std::string _tokensDatabaseKey;
    TokensRegister _defaultTokensRegister;
};

}  // namespace game
