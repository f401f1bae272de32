#pragma once
#include "level/objects/CustomInspectorValue.h"

// The lines of the inspector. Each shows one value of the selected object, and writes what the player makes of it
// straight into the component. The inspector makes them anew for each object, and calls Initialize once.
namespace tarnwick
{

class CustomInspectorStringToggleListDisplay;
class Dropdown;
class Image;
class Label;
class TextInput;
class Toggle;

/// What they have in common.
class InspectorField : public Component
{
public:
    Ref<tarnwick::Label> Label;

    static void Describe(TypeOf<InspectorField>& type);
    virtual void Initialize(std::shared_ptr<CustomInspectorValue> value) = 0;

protected:
    void showNameOf(const CustomInspectorValue& value);
    /// That the level has changed and, where the value decides on that, that others may be shown or hidden now.
    static void tellChanged(const CustomInspectorValue& value);
    /// What a line shows by itself is no change by the player.
    template <class Show>
    void showing(Show show)
    {
        const bool wasShowing = std::exchange(_isShowing, true);
        show();
        _isShowing = wasShowing;
    }
    bool isShowing() const { return _isShowing; }

private:
    bool _isShowing = false;
};

/// Numbers and texts.
class CustomInspectorInputField final : public InspectorField
{
public:
    Ref<TextInput> InputField;
    /// The second while the selected animation drives the value.
    Colour NormalBackroundColor = Colour::White(), AnimatedBackroundColor = Colour::White();

    static void Describe(TypeOf<CustomInspectorInputField>& type);
    void Initialize(std::shared_ptr<CustomInspectorValue> value) override;
    void OnDestroyed() override;
    void OnValueChangedFromInspector();

private:
    void refreshInputContents();
    void onAnimated(const std::string&) { refreshInputContents(); }
    void refreshBackground();
    template <class V, class T>
    T keepInBounds(const V& value, T number);

    std::shared_ptr<CustomInspectorFloatValue> _customInspectorFloatValue;
    std::shared_ptr<CustomInspectorIntValue> _customInspectorIntValue;
    std::shared_ptr<CustomInspectorStringValue> _customInspectorStringValue;
};

/// One of the options that the component offers for a whole number or a text.
class CustomInspectorDropdownField final : public InspectorField
{
public:
    Ref<Dropdown> DropdownField;

    static void Describe(TypeOf<CustomInspectorDropdownField>& type);
    void Initialize(std::shared_ptr<CustomInspectorValue> value) override;
    void OnValueChangedFromInspector();

private:
    void refreshDropDown();

    std::shared_ptr<CustomInspectorIntValue> _customInspectorIntValue;
    std::shared_ptr<CustomInspectorStringValue> _customInspectorStringValue;
    std::vector<DropdownOptionData> _options;
};

class CustomInspectorCheckBox final : public InspectorField
{
public:
    Ref<Toggle> CheckBox;
    Ref<Image> AnimatedImage;
    Colour NormalBackroundColor = Colour::White(), AnimatedBackroundColor = Colour::White();

    static void Describe(TypeOf<CustomInspectorCheckBox>& type);
    void Initialize(std::shared_ptr<CustomInspectorValue> value) override;
    void OnDestroyed() override;
    void OnValueChangedFromInspector();

private:
    void refresh();
    void onAnimated(const std::string&) { refresh(); }
    void refreshBackground();

    std::shared_ptr<CustomInspectorBoolValue> _customInspectorBoolValue;
};

/// A switch for one option of a list.
class CustomInspectorStringToggleChild final : public Component
{
public:
    Ref<tarnwick::Label> Label;
    Ref<tarnwick::Toggle> Toggle;

    static void Describe(TypeOf<CustomInspectorStringToggleChild>& type);
    void Initialize(CustomInspectorStringToggleListDisplay& owner, const std::string& value,
                    const std::string& labelText, bool isEnabled);
    const std::string& GetValue() const { return _value; }

private:
    std::string _value;
};

/// The options that are chosen, with commas between them, in one text. Those that no switch shows stay in it.
class CustomInspectorStringToggleListDisplay final : public InspectorField
{
public:
    Ref<Object> ToggleContainer;
    /// Inactive.
    Ref<CustomInspectorStringToggleChild> ChildTemplate;

    static void Describe(TypeOf<CustomInspectorStringToggleListDisplay>& type);
    void Initialize(std::shared_ptr<CustomInspectorValue> value) override;
    void OnChildToggleChanged();

private:
    std::shared_ptr<CustomInspectorStringValue> _customInspectorStringValue;
    std::vector<Ref<CustomInspectorStringToggleChild>> _childToggles;
};

/// Calls a method of the selected object.
class LevelEditorMethodButton final : public Component
{
public:
    Ref<Label> NameLabel;

    static void Describe(TypeOf<LevelEditorMethodButton>& type);
    void Initialize(const LevelEditorMethod& method);
    void OnButtonClicked() { _levelEditorMethod.TryCallMethod(); }

private:
    LevelEditorMethod _levelEditorMethod;
};

/// What the selected object is for, as high as it takes.
class CustomInspectorDescriptionBox final : public Component
{
public:
    Ref<Label> DescriptionLabel;

    static void Describe(TypeOf<CustomInspectorDescriptionBox>& type);
    void RenderDescription(const std::string& text);
    float GetTextHeight() const;
};

} // namespace tarnwick
