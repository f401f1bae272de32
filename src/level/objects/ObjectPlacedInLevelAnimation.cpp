#include "level/objects/ObjectPlacedInLevel.h"
#include "level/timeline/LevelEditorAnimationManager.h"
#include "robot/model/CharacterAnimationManager.h"

namespace tarnwick
{

namespace
{
bool isEditingAnimation() { return LevelEditorAnimationManager::Instance()->HasSelectedAnimation(); }

/// Takes a copy, because listeners may be added or removed during the calls.
template <class Listener, class Argument>
void tellInOrder(std::vector<Listener> listeners, const Argument& argument)
{
    for (const Listener& listener : listeners)
        listener(argument);
}

template <class Listener>
void removeFirstEqual(std::vector<Listener>& listeners, const Listener& listener)
{
    if (auto found = std::ranges::find(listeners, listener); found != listeners.end())
        listeners.erase(found);
}

template <class Listener>
void addUnlessThere(std::vector<Listener>& listeners, Listener listener)
{
    if (std::ranges::find(listeners, listener) == listeners.end())
        listeners.push_back(std::move(listener));
}
} // namespace

void ObjectPlacedInLevel::remember(Remembered& before, const Vector3& value)
{
    if (!before.Has && isEditingAnimation())
        before = {true, value};
}

void ObjectPlacedInLevel::OnPositionAboutToChange() { remember(_positionBeforeAnimation, Self().LocalPosition()); }

void ObjectPlacedInLevel::OnRotationAboutToChange()
{
    if (_selectedChildTransform)
        return;
    if (!_rotationBeforeAnimation.Has)
        _turnBeforeAnimation = Self().LocalRotation();
    remember(_rotationBeforeAnimation, Self().LocalEuler());
}

void ObjectPlacedInLevel::OnScaleAboutToChange() { remember(_scaleBeforeAnimation, Self().LocalScale()); }

void ObjectPlacedInLevel::OnFloatValueAboutToChangeFromAnimation(const std::string& className,
                                                                 const std::string& fieldName)
{
    if (isEditingAnimation())
        if (const CustomInspectorFloatValue* value = GetFloatValue(className, fieldName))
            _floatValuesBeforeAnimation.try_emplace({className, fieldName}, value->Value);
}

void ObjectPlacedInLevel::OnBoolValueAboutToChangeFromAnimation(const std::string& className,
                                                                const std::string& fieldName)
{
    if (isEditingAnimation())
        if (const CustomInspectorBoolValue* value = GetBoolValue(className, fieldName))
            _boolValuesBeforeAnimation.try_emplace({className, fieldName}, value->Value);
}

void ObjectPlacedInLevel::OnPositionChanged()
{
    if (isEditingAnimation())
        LevelEditorAnimationManager::Instance()->AddOrUpdatePositionKeyframe(*this);
}

void ObjectPlacedInLevel::OnRotationChanged()
{
    if (!isEditingAnimation())
        return;
    LevelEditorAnimationManager& animations = *LevelEditorAnimationManager::Instance();
    if (const Object* child = _selectedChildTransform)
        animations.AddOrUpdateChildRotationKeyFrame(
            *this, child->Name, child->LocalEuler(),
            CharacterAnimationManager::Instance()->IsUpperBodyTransform(child->Name));
    else
        animations.AddOrUpdateRotationKeyframe(*this);
}

void ObjectPlacedInLevel::OnScaleChanged()
{
    if (isEditingAnimation())
        LevelEditorAnimationManager::Instance()->AddOrUpdateScaleKeyframe(*this);
}

Vector3 ObjectPlacedInLevel::GetValueBeforeAnimation(AnimatedPropertyType propertyType) const
{
    switch (propertyType)
    {
    case AnimatedPropertyType::Position:
        return _positionBeforeAnimation.Has ? _positionBeforeAnimation.Value : Self().LocalPosition();
    case AnimatedPropertyType::Rotation:
        return _rotationBeforeAnimation.Has ? _rotationBeforeAnimation.Value : Self().LocalEuler();
    case AnimatedPropertyType::Scale:
        return _scaleBeforeAnimation.Has ? _scaleBeforeAnimation.Value : Self().LocalScale();
    default:
        throw std::logic_error("GetValueBeforeAnimation has no saved value for " + EnumName(propertyType));
    }
}

void ObjectPlacedInLevel::RestoreValuesChangedByAnimation()
{
    _isTakingValuesFromAnimation = true;
    if (std::exchange(_positionBeforeAnimation.Has, false))
        Self().SetLocalPosition(_positionBeforeAnimation.Value);
    if (std::exchange(_rotationBeforeAnimation.Has, false))
        Self().SetLocalRotation(_turnBeforeAnimation);
    if (std::exchange(_scaleBeforeAnimation.Has, false))
        Self().SetLocalScale(_scaleBeforeAnimation.Value);
    for (const auto& [address, before] : std::exchange(_floatValuesBeforeAnimation, {}))
        if (CustomInspectorFloatValue* value = GetFloatValue(address.first, address.second))
        {
            value->SetValue(before);
            tellInOrder(_floatValueAnimationChangeListeners, address.second);
        }
    for (const auto& [address, before] : std::exchange(_boolValuesBeforeAnimation, {}))
        if (CustomInspectorBoolValue* value = GetBoolValue(address.first, address.second))
        {
            value->SetValue(before);
            tellInOrder(_boolValueAnimationChangeListeners, address.second);
        }
    for (const auto& [address, before] : std::exchange(_stringValuesBeforeAnimation, {}))
        SetCustomInspectorStringValue(address.first, address.second, before);
    _isTakingValuesFromAnimation = false;
}

void ObjectPlacedInLevel::SetStringValueFromAnimation(const std::string& className, const std::string& fieldName,
                                                      const std::string& value)
{
    const auto* live = dynamic_cast<const CustomInspectorStringValue*>(firstValueAt(className, fieldName));
    if (!live)
        return;
    const std::string present = live->Value.value_or("");
    if (isEditingAnimation())
        _stringValuesBeforeAnimation.try_emplace({className, fieldName}, present);
    if (present == value)
        return;
    _isTakingValuesFromAnimation = true;
    SetCustomInspectorStringValue(className, fieldName, value);
    _isTakingValuesFromAnimation = false;
}

void ObjectPlacedInLevel::SetFloatValueFromAnimation(const std::string& className, const std::string& fieldName,
                                                     float value)
{
    CustomInspectorFloatValue* live = GetFloatValue(className, fieldName);
    if (!live)
        return;
    OnFloatValueAboutToChangeFromAnimation(className, fieldName);
    live->SetValue(value);
    tellInOrder(_floatValueAnimationChangeListeners, fieldName);
}

void ObjectPlacedInLevel::SetBoolValueFromAnimation(const std::string& className, const std::string& fieldName,
                                                    bool value)
{
    CustomInspectorBoolValue* live = GetBoolValue(className, fieldName);
    if (!live)
        return;
    OnBoolValueAboutToChangeFromAnimation(className, fieldName);
    live->SetValue(value);
    tellInOrder(_boolValueAnimationChangeListeners, fieldName);
}

void ObjectPlacedInLevel::AddFloatValueAnimationChangedListener(FieldListener listener)
{
    _floatValueAnimationChangeListeners.push_back(std::move(listener));
}

void ObjectPlacedInLevel::RemoveFloatValueAnimationChangedListener(const FieldListener& listener)
{
    removeFirstEqual(_floatValueAnimationChangeListeners, listener);
}

void ObjectPlacedInLevel::AddBoolValueAnimationChangedListener(FieldListener listener)
{
    _boolValueAnimationChangeListeners.push_back(std::move(listener));
}

void ObjectPlacedInLevel::RemoveBoolValueAnimationChangedListener(const FieldListener& listener)
{
    removeFirstEqual(_boolValueAnimationChangeListeners, listener);
}

void ObjectPlacedInLevel::AddAnimationStartedListener(AnimationListener listener)
{
    addUnlessThere(_animationStartedListeners, std::move(listener));
}

void ObjectPlacedInLevel::AddAnimationStoppedListener(AnimationListener listener)
{
    addUnlessThere(_animationStoppedListeners, std::move(listener));
}

void ObjectPlacedInLevel::OnAnimationStarted(LevelEditorAnimation* animation)
{
    tellInOrder(_animationStartedListeners, animation);
}

void ObjectPlacedInLevel::OnAnimationStopped(LevelEditorAnimation* animation)
{
    tellInOrder(_animationStoppedListeners, animation);
}

} // namespace tarnwick
