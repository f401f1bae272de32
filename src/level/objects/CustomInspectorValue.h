#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "level/objects/InspectorInterfaces.h"

namespace tarnwick
{

class ObjectPlacedInLevel;

/// A field tagged IncludeInLevelEditor, identified by the name of its class and its own name. The values of a placed
/// object write through to their component. Those read from a file have no component.
class CustomInspectorValue
{
public:
    /// The class of the component, even if the field is inherited.
    std::string ClassName;
    std::string FieldName;
    bool IsHiddenField = false;
    bool IsHiddenFromNonDevEditor = false;
    bool ChangesFieldVisibility = false;

    virtual ~CustomInspectorValue() = default;
    /// Creates a value of the field's type with its current content. Returns null, and logs an error, if the type is
    /// not supported.
    static std::shared_ptr<CustomInspectorValue> Of(Component& component, const FieldInfo& field);

    bool IsAt(std::string_view className, std::string_view fieldName) const
    {
        return FieldName == fieldName && ClassName == className;
    }
    /// Copies a value of the same type, and ignores any other.
    virtual void SetValueFrom(const CustomInspectorValue& stored) = 0;

    Component* GetComponent() const { return _component; }
    ObjectPlacedInLevel* GetObjectPlacedInLevel() const;
    bool ShouldHideFromInspector() const;
    bool ShouldHideOutsideDevEditor() const { return IsHiddenFromNonDevEditor; }
    void SetTemporarilyHidden(bool isHidden) { _isTemporarilyHidden = isHidden; }
    bool GetTemporarilyHidden() const { return _isTemporarilyHidden; }

    // For integers and strings.
    bool HasADropdown(const std::string& fieldName) const;
    bool ShouldShowDropdown(const std::string& fieldName) const;
    /// Throws std::invalid_argument if the component offers no options.
    std::vector<DropdownOptionData> GetDropdownOptions(const std::string& fieldName) const;

protected:
    /// Writes the component's field. In the editor, also notifies the object's listeners.
    template <class T>
    void setValueOnObject(const T& value);
    template <class Interface>
    Interface* componentAs() const
    {
        return _component ? _component->As<Interface>() : nullptr;
    }
    bool canBeAnimated() const { return _field && _field->InLevelEditor->CanBeAnimated; }
    const FieldInfo* _field = nullptr;

private:
    Ref<Component> _component;
    bool _isTemporarilyHidden = false;
};

/// Limits for a number that is entered in the inspector. Nothing else enforces them.
template <class T>
class InspectorBounds
{
public:
    void SetMinValue(T value) { _minValue = value; }
    void SetMaxValue(T value) { _maxValue = value; }
    bool HasMinValue() const { return _minValue.has_value(); }
    bool HasMaxValue() const { return _maxValue.has_value(); }
    T GetMinValue() const { return _minValue.value_or(0); }
    T GetMaxValue() const { return _maxValue.value_or(0); }

private:
    std::optional<T> _minValue, _maxValue;
};

class CustomInspectorFloatValue final : public CustomInspectorValue, public InspectorBounds<float>
{
public:
    float Value = 0;

    static void Describe(TypeOf<CustomInspectorFloatValue>& type);
    void SetValue(float value);
    void SetValueFrom(const CustomInspectorValue& stored) override;
    bool CanBeAnimated() const { return canBeAnimated(); }
    /// Adds a key at the current frame of the selected animation.
    void TryAddAnimationKeyFrame(float value) const;

private:
    void checkRead();
};

class CustomInspectorIntValue final : public CustomInspectorValue, public InspectorBounds<int>
{
public:
    int Value = 0;

    static void Describe(TypeOf<CustomInspectorIntValue>& type);
    void SetValue(int value);
    void SetValueFrom(const CustomInspectorValue& stored) override;
};

class CustomInspectorBoolValue final : public CustomInspectorValue
{
public:
    bool Value = false;

    static void Describe(TypeOf<CustomInspectorBoolValue>& type);
    void SetValue(bool value);
    void SetValueFrom(const CustomInspectorValue& stored) override;
    bool CanBeAnimated() const { return canBeAnimated(); }
    void TryAddAnimationKeyFrame(bool value) const;
};

class CustomInspectorStringValue final : public CustomInspectorValue
{
public:
    /// Absent if the file has null here; the component then gets an empty string.
    std::optional<std::string> Value;

    static void Describe(TypeOf<CustomInspectorStringValue>& type);
    void SetValue(std::optional<std::string> value);
    void SetValueFrom(const CustomInspectorValue& stored) override;
    bool IsValidationDisabled() const { return _field && _field->InLevelEditor->DisableValidation; }
    bool HasStringToggleList() const;
    std::vector<ToggleListOption> GetStringToggleListOptions() const;
    bool IsStringToggleOptionSelected(const std::string& option) const;
};

class CustomInspectorColorValue final : public CustomInspectorValue
{
public:
    Colour Value = Colour::Clear();

    static void Describe(TypeOf<CustomInspectorColorValue>& type);
    void SetValue(const Colour& value);
    void SetValueFrom(const CustomInspectorValue& stored) override;

private:
    void checkRead();
};

using CustomInspectorValues = std::vector<std::shared_ptr<CustomInspectorValue>>;

/// A method of a component that is offered as a button in the inspector, or to the keys of an animation.
struct LevelEditorMethod
{
    std::string MethodName;
    const tarnwick::MethodInfo* MethodInfo = nullptr;
    bool OnlyShowInInspectorIfAnimating = false;
    bool AllowCallingInLevelEditor = false;
    Ref<Component> Target;

    /// While a level is being edited, calls only methods that are allowed there.
    void TryCallMethod() const;
};

} // namespace tarnwick
