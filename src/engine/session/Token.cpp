#include "engine/session/Token.h"

namespace tarnwick
{

void TokenClasses::add(Class added)
{
    if (_classes.size() == 254)
        throw std::length_error("at most 254 token classes can be registered");
    _classes.push_back(added);
}

int TokenClasses::IdOf(const Token& token) const
{
    for (size_t i = 0; i < _classes.size(); ++i)
        if (_classes[i].Type == typeid(token))
            return static_cast<int>(i) + 1;
    return 0;
}

void TokenClasses::Write(BitWriter& to, const Token& token) const
{
    int id = IdOf(token);
    if (id == 0)
        throw std::logic_error("cannot send a token whose class is not registered");
    to.Bits(static_cast<uint32_t>(id), 8);
    token.Write(to);
}

std::shared_ptr<Token> TokenClasses::Read(BitReader& from) const
{
    uint32_t id = from.Bits(8);
    if (id == 0 || id > _classes.size())
        throw WireError("there is no token class with the id " + std::to_string(id));
    std::shared_ptr<Token> token = _classes[id - 1].Make();
    token->Read(from);
    return token;
}

} // namespace tarnwick
