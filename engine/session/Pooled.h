#pragma once
#include "engine/session/Hold.h"
#include "engine/session/Properties.h"

namespace tarnwick
{

/// An event or a command: made in numbers, so it comes from a pool of its type and goes back there with its values
/// cleared.
class Pooled : public SchemaObject
{
protected:
    Pooled() = default;
    /// Forgets what is no property.
    virtual void forget() {}

private:
    friend class SchemaType;
    friend void AddHold(Pooled& pooled) { ++pooled._holds; }
    friend void DropHold(Pooled& pooled);

    int _holds = 0;
    std::shared_ptr<SchemaType> _home; // while it is out
};

} // namespace tarnwick
