#pragma once
#include "engine/world/Component.h"

namespace tarnwick
{

/// Shared by zones and move groups. In the editor they have an id, by which other objects refer to them, and a short
/// name for people, which floats above them.
class PlacedIdentity
{
public:
    struct Value
    {
        const char* FieldName;
        std::string& Field;
        std::string (*Next)(const Component& owner);
    };
    /// Creates values where they are missing, and for an object that was placed or copied instead of loaded. They are
    /// stored in the level.
    static void Take(Component& owner, std::initializer_list<Value> values);
    /// Replaces the name that is already shown.
    void Show(Component& owner, Object* letterTemplate, const std::string& name);
    void Hide();

private:
    Ref<Object> _letter;
};

} // namespace tarnwick
