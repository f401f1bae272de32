#pragma once
#include "engine/session/Properties.h"
#include "engine/session/PropertySet.h"
#include "engine/world/Callback.h"

namespace tarnwick
{

class Entity;

/// What every peer knows of an entity. Only the owner writes it; a write elsewhere is refused with an error in the log.
/// A state that derives from another repeats its properties first. Each class names its own `static constexpr int
/// TypeId`.
class State : public SchemaObject
{
public:
    /// Calls back in the entity's next tick after the property has changed, on every peer, the writer included. For a
    /// smoothed property it calls on other peers in every tick in which the value moves. Lasts until the entity is
    /// detached.
    void AddCallback(std::string_view property, Callback<> callback);
    template <class T, class C>
    void AddCallback(std::string_view property, T* target, void (C::*method)())
    {
        AddCallback(property, Callback<>(target, method));
    }
    void RemoveCallback(std::string_view property, const Callback<>& callback);

private:
    friend class Entity;
    friend class Session;
    friend class Replication;
    struct Registered
    {
        int Property;
        Callback<> Call;
    };
    bool mayWrite(int property) const override;
    void wasChanged(int property) override;
    /// Runs what is registered for the properties that have changed.
    void callBack();
    /// Takes over where the bound objects are now.
    void readPlaces();
    /// Puts the bound objects where the properties say.
    void applyPlaces();

    Entity* _entity = nullptr;
    PropertySet _changed; // callbacks are due
    PropertySet _unsent;  // since the last tick's end
    std::vector<Registered> _callbacks;
};

} // namespace tarnwick
