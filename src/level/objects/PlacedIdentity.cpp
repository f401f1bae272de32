#include "level/objects/PlacedIdentity.h"
#include "editor/LevelEditorUI.h"
#include "engine/base/Guid.h"
#include "engine/ui/FollowWorldPosition.h"
#include "engine/ui/Label.h"
#include "engine/world/App.h"
#include "level/objects/ObjectPlacedInLevel.h"

namespace tarnwick
{

void PlacedIdentity::Take(Component& owner, const Value& id, const Value& name,
                          std::string (*nextName)(const Component&))
{
    ObjectPlacedInLevel* placed = owner.Find<ObjectPlacedInLevel>();
    const auto store = [&](const Value& value, const std::string& text)
    {
        value.Field = text;
        if (placed)
            placed->SetCustomInspectorStringValue(owner.Type().Name, value.FieldName, text);
    };
    if (id.Field.empty())
        store(id, NewGuid());
    if (name.Field.empty() || !placed || !placed->WasLoadedFromSaveFile())
        store(name, nextName(owner));
}

void PlacedIdentity::Show(Component& owner, Object* letterTemplate, const std::string& name)
{
    const LevelEditorUI* screen = LevelEditorUI::Instance();
    Object* container = screen ? screen->FloatingTextLayoutContainer.Get() : nullptr;
    if (!_letter && letterTemplate && container)
    {
        _letter = App::Current().World.Instantiate(*letterTemplate, *container);
        _letter->Find<FollowWorldTransform>()->TargetTransform = owner.Self();
    }
    if (_letter)
        _letter->FindBelow<Label>(Look::Everywhere)->SetText(name);
}

void PlacedIdentity::Hide()
{
    if (_letter)
        _letter->Destroy();
    _letter = nullptr;
}

} // namespace tarnwick
