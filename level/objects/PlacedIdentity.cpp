#include "level/objects/PlacedIdentity.h"
#include "editor/LevelEditorUI.h"
#include "engine/ui/FollowWorldPosition.h"
#include "engine/ui/Label.h"
#include "engine/world/App.h"
#include "level/objects/ObjectPlacedInLevel.h"

namespace tarnwick
{

void PlacedIdentity::Take(Component& owner, std::initializer_list<Value> values)
{
    ObjectPlacedInLevel* placed = owner.Find<ObjectPlacedInLevel>();
    const bool isNew = !placed || !placed->WasLoadedFromSaveFile();
    for (const Value& value : values)
    {
        if (!isNew && !value.Field.empty())
            continue;
        value.Field = value.Next(owner);
        if (placed)
            placed->SetCustomInspectorStringValue(owner.Type().Name, value.FieldName, value.Field);
    }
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
