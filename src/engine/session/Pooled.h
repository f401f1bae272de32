#pragma once
#include "engine/session/Hold.h"
#include "engine/session/Properties.h"

namespace tarnwick
{

/// An event or a command. Many of them are needed, so they come from a pool for their type, and return to it with their
/// values cleared.
class Pooled : public SchemaObject
{
protected:
    Pooled() = default;
    /// Resets members that are not properties.
    virtual void forget() {}

private:
    friend class SchemaType;
    friend void AddHold(Pooled& pooled) { ++pooled._holds; }
    friend void DropHold(Pooled& pooled);

    int _holds = 0;
    std::shared_ptr<SchemaType> _home; // set while the object is in use
};

} // namespace tarnwick
