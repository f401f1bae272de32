#pragma once
#include "engine/session/Properties.h"
#include "engine/session/PropertySet.h"

namespace tarnwick
{

class Entity;

/// What every peer knows about an entity. Only the owner may write it. A write elsewhere is refused and logged as an
/// error. A derived state starts with the properties of its base class. Each class needs its own `static constexpr int
/// TypeId`.
class State : public SchemaObject
{
public:
    /// The same as a property's own AddCallback and RemoveCallback, but with its index in the type.
    void AddCallback(int property, Callback<> callback);
    void RemoveCallback(int property, const Callback<>& callback);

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
    /// Runs the callbacks of the properties that have changed.
    void callBack();
    /// Updates the properties from the bound objects.
    void readPlaces();
    /// Moves the bound objects to where the properties say.
    void applyPlaces();

    Entity* _entity = nullptr;
    PropertySet _changed; // their callbacks are due
    PropertySet _unsent;  // changed since the end of the last tick
    std::vector<Registered> _callbacks;
};

} // namespace tarnwick
