#pragma once
#include "level/objects/CustomInspectorValue.h"

// The rows of the inspector. Each shows one value of the selected object, and writes the player's changes directly to
// the component. The inspector recreates the rows for each object, and calls Initialize once.
namespace tarnwick
{

class CustomInspectorStringToggleListDisplay;
class Dropdown;
class Image;
class Label;
class TextInput;
class Toggle;

/// Base of the rows.
class InspectorField : public Component
{
public:
    Ref<tarnwick::Label> Label;

    static void Describe(TypeOf<InspectorField>& type);
    virtual void Initialize(std::shared_ptr<CustomInspectorValue> value) = 0;
    /// Rounds to two decimals.
    static std::string Shown(float number);
    /// The name of a field or a method in the player's language; see data/localization/Fields-de.txt.
    static std::string NameOf(const std::string& member);

protected:
    void showNameOf(const CustomInspectorValue& value);
    /// Notifies listeners that the level has changed and, if the value affects which fields are visible, that the
    /// visibility may have changed.
    static void tellChanged(const CustomInspectorValue& value);
    /// Calls `show`. Changes that a row makes to its own control there do not count as changes by the player.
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

/// Edits numbers and texts.
class CustomInspectorInputField final : public InspectorField
{
public:
    Ref<TextInput> InputField;
    /// The second colour is used while the selected animation controls the value.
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

/// Chooses one of the options that the component offers for an integer or a text.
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

/// A list of options. The selected ones are stored in a single text, separated by commas. Options without a switch stay
/// in the text. If there are many options, only the selected ones are shown until the list is unfolded.
class CustomInspectorStringToggleListDisplay final : public InspectorField
{
public:
    /// If there are no more options than this, all of them are always shown.
    static constexpr size_t MostUnfolded = 6;

    Ref<Object> ToggleContainer;
    /// Inactive.
    Ref<CustomInspectorStringToggleChild> ChildTemplate;
    /// The last element of the container. It folds and unfolds the list, and its label shows how many options are
    /// selected.
    Ref<Toggle> UnfoldToggle;
    Ref<tarnwick::Label> CountLabel;

    static void Describe(TypeOf<CustomInspectorStringToggleListDisplay>& type);
    void Initialize(std::shared_ptr<CustomInspectorValue> value) override;
    void OnChildToggleChanged();

private:
    void refreshRows();
    void showCount();

    std::shared_ptr<CustomInspectorStringValue> _customInspectorStringValue;
    std::vector<Ref<CustomInspectorStringToggleChild>> _childToggles;
};

/// Chooses the method that the selected animation calls on the object at the current frame.
class CustomInspectorMethodCalledFromAnimationDropdown final : public Component
{
public:
    Ref<Dropdown> DropdownField;
    Ref<tarnwick::Label> Label;

    static void Describe(TypeOf<CustomInspectorMethodCalledFromAnimationDropdown>& type);
    void Initialize(ObjectPlacedInLevel& targetObject, std::vector<LevelEditorMethod> methodsToRender);
    void OnValueChangedFromInspector();

private:
    void refreshDropDown();

    Ref<ObjectPlacedInLevel> _targetObject;
    std::vector<LevelEditorMethod> _methods;
    bool _isRefreshingDropDown = false;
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

/// Describes what the selected object does. Its height fits the text.
class CustomInspectorDescriptionBox final : public Component
{
public:
    Ref<Label> DescriptionLabel;

    static void Describe(TypeOf<CustomInspectorDescriptionBox>& type);
    void RenderDescription(const std::string& text);
    float GetTextHeight() const;
};

} // namespace tarnwick
