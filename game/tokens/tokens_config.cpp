#include "game/tokens/tokens_config.h"

#include "engine/base/register.h"

namespace game {
REGISTER(Token)
REGISTER(TokensConfig)

void TokensConfig::Describe(Fields<TokensConfig>& fields) {
    fields("_tokensDatabaseKey", &TokensConfig::_tokensDatabaseKey);
    fields("_defaultTokensRegister", &TokensConfig::_defaultTokensRegister);
}

}  // namespace game
