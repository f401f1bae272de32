/*
 * Represents one object placed in a level and connects its components with the inspector, stored
 * level data and animations. It scans the components for described fields and methods and keeps a
 * live wrapper for each, through which later reads and writes go. Changes to a field come back as
 * notifications to the registered listeners. The scan has to run before stored values are applied,
 * since those are matched against the wrappers. Its unique index and display name are kept here
 * too.
 */
#include "level/objects/ObjectPlacedInLevel.h"
#include "core/foundation/GlobalEventManager.h"
#include "editor/LevelEditorObjectPlacementManager.h"
#include "engine/base/Text.h"
#include "flow/GameModeManager.h"
#include "flow/LevelManager.h"
#include "level/objects/LevelEditorRenameItem.h"

namespace tarnwick
{

void ObjectPlacedInLevel::Initialize(Object& levelRoot)
{
    // The scan comes last and fills the lists of values and methods, which the setters and getters
    // below depend on.
    _levelRoot = levelRoot;
    Self().SetLocalPosition({});
    measureLocalBounds();
    SetTunableValuesToObjectsCurrentState();
}

void ObjectPlacedInLevel::OnDestroyed()
{
    // The manager may already be gone when the object is destroyed, hence the check.
    if (LevelEditorObjectPlacementManager* placement = LevelEditorObjectPlacementManager::Instance())
        placement->RemoveObjectfromAllObjectList(*this);
}

void ObjectPlacedInLevel::ForceNewUniqueIndex()
{
    UniqueIndex = LevelEditorObjectPlacementManager::Instance()->GetNextUniqueIndex();
}

void ObjectPlacedInLevel::OnUniqueIndexDeserialized()
{
    // Zero means that no index has been assigned yet. Any other value is reported to the manager,
    // which also hands out the new ones.
    if (UniqueIndex == 0)
        ForceNewUniqueIndex();
    else
        LevelEditorObjectPlacementManager::Instance()->OnExistingUniqueIndexLoaded(UniqueIndex);
}

int ObjectPlacedInLevel::GetNetworkIndex() const
{
    // Objects under the additional level root get the negated index, so 7 there becomes -7 and
    // can't be confused with 7 in the main level. The null check keeps an object without a root
    // from matching when there is no additional level.
    const Object* second = LevelManager::Instance()->GetAdditionalLevelWorldRoot();
    return second && second == GetLevelRoot() ? -UniqueIndex : UniqueIndex;
}

bool ObjectPlacedInLevel::IsSameObject(const tarnwick::LevelObjectEntry& entry) const
{
    return LevelObjectEntry && LevelObjectEntry->PathUnderResources == entry.PathUnderResources;
}

void ObjectPlacedInLevel::SetDisplayName(std::string name)
{
    // Stored before the event goes out, so that a receiver asking for the name gets the new one.
    _ownName = std::move(name);
    DispatchEvent(GlobalEvents::LevelEditorDisplayNameChanged);
}

// The first name found wins: one set explicitly, then a non-blank one from the author's component,
// then the template's own. Only the last is translated, and only in the level editor; it then
// serves as the fallback if there is no translation.
std::string ObjectPlacedInLevel::GetDisplayName() const
{
    if (_ownName)
        return *_ownName;
    // Needed outside the editor, where LevelEditorRenameItemInEditor doesn't pass its name on to
    // SetDisplayName.
    if (const LevelEditorRenameItemInEditor* own = Find<LevelEditorRenameItemInEditor>();
        own && !Trim(own->DisplayName).empty())
        return own->DisplayName;
    const LevelEditorRenameItem* renamed = Find<LevelEditorRenameItem>();
    const std::string name = renamed ? renamed->DisplayName : Name();
    return LevelObjectEntry && GameModeManager::IsInLevelEditor() ? LevelObjectEntry->GetShownName(name) : name;
}

void ObjectPlacedInLevel::OnObjectAboutToBeDeleted()
{
    for (ILevelEditorDeleteListener* listener : Self().All<ILevelEditorDeleteListener>())
        listener->OnAboutToBeDeleted();
}

std::vector<Component*> ObjectPlacedInLevel::ComponentsWithValues(Object& object)
{
    std::vector<Component*> all;
    object.Walk(
        [&](Object& part)
        {
            // Inactive parts contribute nothing, but the object itself is scanned even while it is
            // inactive.
            if (&part != &object && !part.IsActiveSelf())
                return false;
            all.insert(all.end(), part.Components().begin(), part.Components().end());
            return true;
        });
    return all;
}

// Rebuilds the three lists from scratch. Pointers obtained earlier from GetFloatValue,
// GetBoolValue or GetMethodCalledFromAnimation must not be used after this, because the lists own
// what they point to.
void ObjectPlacedInLevel::SetTunableValuesToObjectsCurrentState()
{
    _customInspectorValues.clear();
    _levelEditorMethods.clear();
    _methodsCalledFromAnimation.clear();
    for (Component* component : ComponentsWithValues(Self()))
    {
        for (const FieldInfo& field : component->Type().Fields)
            if (field.InLevelEditor)
                if (auto value = CustomInspectorValue::Of(*component, field))
                    _customInspectorValues.push_back(std::move(value));
        for (const MethodInfo& method : component->Type().Methods)
        {
            // A method with both tags goes into both lists. Here, one that can be animated is
            // shown in the inspector only while animating, and calls in the editor are allowed; in
            // the animation list, the tag itself decides about such calls.
            if (method.InLevelEditor)
                _levelEditorMethods.push_back(
                    {std::string(method.Name), &method, method.InLevelEditor->CanBeAnimated, true, component});
            if (method.FromAnimation)
                _methodsCalledFromAnimation.push_back({std::string(method.Name), &method, false,
                                                       method.FromAnimation->AllowCallingInLevelEditor, component});
        }
    }
}

void ObjectPlacedInLevel::SetCustomInspectorValuesFromData(const CustomInspectorValues& stored)
{
    // Live values without a stored counterpart keep their content. If several components share a
    // class, each receives the stored value, and if the data holds duplicates of the right type,
    // the last one wins.
    for (const auto& live : CustomInspectorValues(_customInspectorValues)) // listeners may rebuild the list
        for (const auto& value : stored)
            if (value && value->IsAt(live->ClassName, live->FieldName))
                live->SetValueFrom(*value);
}

template <class V, class T>
void ObjectPlacedInLevel::setAll(std::string_view className, std::string_view fieldName, const T& value)
{
    // Writes to all components of that class, unlike the getters, which look at the first match
    // only. The copied list keeps the wrappers alive while setting a value runs listeners. Values
    // of another type are skipped.
    for (const auto& live : CustomInspectorValues(_customInspectorValues))
        if (live->IsAt(className, fieldName))
            if (auto* ofKind = dynamic_cast<V*>(live.get()))
                ofKind->SetValue(value);
}

void ObjectPlacedInLevel::SetCustomInspectorIntValue(std::string_view className, std::string_view fieldName, int value)
{
    setAll<CustomInspectorIntValue>(className, fieldName, value);
}

void ObjectPlacedInLevel::SetCustomInspectorBoolValue(std::string_view className, std::string_view fieldName,
                                                      bool value)
{
    setAll<CustomInspectorBoolValue>(className, fieldName, value);
}

void ObjectPlacedInLevel::SetCustomInspectorStringValue(std::string_view className, std::string_view fieldName,
                                                        std::string value)
{
    setAll<CustomInspectorStringValue>(className, fieldName, value);
}

CustomInspectorValue* ObjectPlacedInLevel::firstValueAt(std::string_view className, std::string_view fieldName) const
{
    for (const auto& value : _customInspectorValues)
        if (value->IsAt(className, fieldName))
            return value.get();
    return nullptr;
}

CustomInspectorFloatValue* ObjectPlacedInLevel::GetFloatValue(std::string_view className,
                                                              std::string_view fieldName) const
{
    // Null if nothing matches, or if the first match holds another type.
    return dynamic_cast<CustomInspectorFloatValue*>(firstValueAt(className, fieldName));
}

CustomInspectorBoolValue* ObjectPlacedInLevel::GetBoolValue(std::string_view className,
                                                            std::string_view fieldName) const
{
    return dynamic_cast<CustomInspectorBoolValue*>(firstValueAt(className, fieldName));
}

void ObjectPlacedInLevel::OnValueSetOnObject(const std::string& fieldName)
{
    // Iterates over a copy, since a listener may register another one and so move the vector's
    // contents. One added during the round is first called at the next change.
    for (const FieldListener& listener : std::vector(_valueChangeListeners))
        listener(fieldName);
}

const LevelEditorMethod* ObjectPlacedInLevel::GetMethodCalledFromAnimation(std::string_view methodName) const
{
    // With equal names on several components, the first in scan order is taken.
    auto found = std::ranges::find(_methodsCalledFromAnimation, methodName, &LevelEditorMethod::MethodName);
    return found == _methodsCalledFromAnimation.end() ? nullptr : &*found;
}

void ObjectPlacedInLevel::ExecuteMethodFromAnimation(std::string_view methodName)
{
    // An unknown name does nothing, so an animation may refer to a method that the object doesn't
    // have.
    if (const LevelEditorMethod* method = GetMethodCalledFromAnimation(methodName))
        method->TryCallMethod();
}

} // namespace tarnwick
