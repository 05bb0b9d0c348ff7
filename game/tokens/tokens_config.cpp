/*
 * Registers the token types and describes the config's save key and starting tokens.
 */
#include "game/tokens/tokens_config.h"

#include "engine/base/register.h"

namespace game {
REGISTER(Token)
REGISTER(TokensConfig)

void TokensConfig::Describe(Fields<TokensConfig>& fields) { FIELDS(_tokensDatabaseKey, _defaultTokensRegister); }

}  // namespace game
