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
    /// To hundredths.
    static std::string Shown(float number);
    /// What a field or a method is called in the player's language; see data/localization/Fields-de.txt.
    static std::string NameOf(const std::string& member);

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

/// The options that are chosen, with commas between them, in one text. Those that no switch shows stay in it. Of many
/// options only the chosen ones are seen until the list is unfolded.
class CustomInspectorStringToggleListDisplay final : public InspectorField
{
public:
    /// So many are always seen.
    static constexpr size_t MostUnfolded = 6;

    Ref<Object> ToggleContainer;
    /// Inactive.
    Ref<CustomInspectorStringToggleChild> ChildTemplate;
    /// The last one of the container: folds and unfolds. Its label tells how many are chosen.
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

/// What the selected animation calls the object to do, at the frame that it shows.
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
