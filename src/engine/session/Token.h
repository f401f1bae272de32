#pragma once
#include "engine/session/Bits.h"
#include <memory>
#include <typeindex>
#include <vector>

namespace tarnwick
{

/// A payload for data that no other kind of property can hold: lists, maps, or data that is sent with a request to
/// join. Fill it in before you pass it on, and never change it afterwards. To change it, create a new token.
class Token
{
public:
    virtual ~Token() = default;
    virtual void Write(BitWriter& to) const = 0;
    /// Replaces the whole content of the token. Throws WireError for invalid data.
    virtual void Read(BitReader& from) = 0;
};

/// The classes of tokens that a session knows. The first one gets the id 1, the next one 2. So every peer must register
/// the same classes in the same order.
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

    /// Returns 0 if the class has not been registered.
    int IdOf(const Token& token) const;
    /// Writes the id, and then the content.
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
