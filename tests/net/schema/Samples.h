#pragma once
#include "engine/base/Random.h"
#include "engine/session/Schema.h"

namespace tarnwick
{

/// Creates an event of any type by its number.
class AnyEvent : public NetworkEvent
{
public:
    template <class... R>
    static Hold<NetworkEvent> Create(int type, R&&... route)
    {
        return create(type, std::forward<R>(route)...);
    }
};

inline void BindPlaces(State& state, Object& to)
{
    for (int place : state.Type().Places())
        state.Type().Properties[static_cast<size_t>(place)].In<PlaceProperty>(state).Bind(&to);
}

/// Sets a property in the same way as game code does, to a value that transmission does not change.
void Fill(SchemaObject& object, int property, Random& chance);
void Fill(SchemaObject& object, Random& chance);
/// Sets a property that has a range to a value outside it.
void Overfill(SchemaObject& object, int property);
std::shared_ptr<const Token> MakeToken(std::string_view name, Random& chance);

} // namespace tarnwick
