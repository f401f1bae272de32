#pragma once
#include "engine/session/Properties.h"
#include "engine/session/PropertySet.h"

namespace tarnwick
{

class Entity;

/// What every peer knows of an entity. Only the owner writes it; a write elsewhere is refused with an error in the log.
/// A state that derives from another repeats its properties first. Each class names its own `static constexpr int
/// TypeId`.
class State : public SchemaObject
{
public:
    /// What a property's own AddCallback and RemoveCallback do, by its index in the type.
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
