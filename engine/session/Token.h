#pragma once
#include "engine/session/Bits.h"
#include <memory>
#include <typeindex>
#include <vector>

namespace tarnwick
{

/// A payload that no other kind of property can hold: lists, maps, what goes along with a request to join. Filled
/// before it is handed over and never changed afterwards; a change is a new token.
class Token
{
public:
    virtual ~Token() = default;
    virtual void Write(BitWriter& to) const = 0;
    /// Replaces everything the token held. Throws WireError for what makes no sense.
    virtual void Read(BitReader& from) = 0;
};

/// The classes of tokens a session knows. The first gets the id 1, the next 2: every peer registers the same in the
/// same order.
class TokenClasses
{
public:
    template <class T>
    void Register()
    {
        add({typeid(T), []() -> std::shared_ptr<Token> { return std::make_shared<T>(); }});
    }
    void Clear() { _classes.clear(); }
    int Count() const { return static_cast<int>(_classes.size()); }

    /// 0 for a class that nobody registered.
    int IdOf(const Token& token) const;
    /// The id, then the body.
    void Write(BitWriter& to, const Token& token) const;
    std::shared_ptr<Token> Read(BitReader& from) const;

private:
    struct Class
    {
        std::type_index Type;
        std::shared_ptr<Token> (*Make)();
    };
    void add(Class added);
    std::vector<Class> _classes;
};

} // namespace tarnwick
