#pragma once
#include "engine/world/Component.h"

namespace tarnwick
{

/// What zones and move groups share in the editor: an id by which others name them, and a short name for people, which
/// floats over them.
class PlacedIdentity
{
public:
    struct Value
    {
        const char* FieldName;
        std::string& Field;
        std::string (*Next)(const Component& owner);
    };
    /// New values where it has none, and for one that was placed or copied and not loaded. The level stores them.
    static void Take(Component& owner, std::initializer_list<Value> values);
    /// In place of what is shown already.
    void Show(Component& owner, Object* letterTemplate, const std::string& name);
    void Hide();

private:
    Ref<Object> _letter;
};

} // namespace tarnwick
