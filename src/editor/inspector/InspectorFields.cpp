/*
 * Shows the values of the selected object as text fields, dropdowns, checkboxes and toggle lists,
 * and lets the player edit them. Initialize() casts the value to the types its row supports, fills
 * the control and then listens for changes. An edit goes into the value, with a keyframe where the
 * value can be animated, and tellChanged() then updates fields of the same name and announces the
 * change. While they refresh, text, dropdown and checkbox rows set their control inside showing(),
 * and their handlers test isShowing(), so that displaying a value does not count as an edit.
 */
#include "editor/inspector/InspectorFields.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/localization/LocalizationManager.h"
#include "core/localization/StringTable.h"
#include "core/util/StringUtils.h"
#include "editor/screen/SignTip.h"
#include "engine/base/Text.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/TextInput.h"
#include "engine/ui/Toggle.h"
#include "level/objects/LevelObjectEntry.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "level/timeline/LevelEditorAnimationManager.h"

namespace tarnwick
{

namespace
{
// Added to the height of a text to get the height of its row.
constexpr float roomRoundDescription = 15, roomRoundName = 6;

void setLeastHeight(Object& element, float height)
{
    LayoutSize* size = element.Find<LayoutSize>();
    if (!size)
        size = &element.Add<LayoutSize>();
    // Replaces an earlier height even if that was larger, so a toggle list can shrink again when
    // it is folded.
    size->Minimum.Y = size->Preferred.Y = height;
    element.Find<Rectangle>()->SetHeight(height); // for layouts that leave sizes as they are
}

/// Names of fields and methods, in the language that was last used.
struct MemberNames
{
    std::string Language;
    std::map<std::string, std::string> Names;
};

// Previews change values without the row's doing, so the row has to read its value again.
template <class T>
void listenToPreviews(T* field, void (T::*refresh)())
{
    GlobalEventManager::Instance()->AddEventListener(GlobalEvents::LevelEditorAnimationPreviewInspectorValuesChanged,
                                                     field, refresh);
}
} // namespace

std::string InspectorField::Shown(float number) { return ToText(std::rint(number * 100) / 100 + 0.0f); }

namespace
{
const std::map<std::string, std::string>& memberNames()
{
    App& app = App::Current();
    MemberNames& known = app.Kept<MemberNames>();
    const LocalizationManager* texts = LocalizationManager::Instance();
    const std::string language = texts ? texts->GetCurrentLanguageCode() : "";
    // The labels are read once for each change of language and not for each row. A language
    // without labels is remembered as well, so the search for them is not repeated.
    if (known.Language != language)
        known = {language, ReadLabels(app.Resources.Text("localization/Fields-" + language).value_or(""))};
    return known.Names;
}

/// Translates an option, such as the name of a look or an enemy. Texts that are stored in levels are not translated.
std::string nameOfOption(const std::string& option)
{
    const auto name = memberNames().find(option);
    return name != memberNames().end() ? name->second : LevelObjectEntry::NameOfThing(option, option);
}
} // namespace

// Falls back to the member's own name, split into words, so a field without a label is still
// readable.
std::string InspectorField::NameOf(const std::string& member)
{
    const auto name = memberNames().find(member);
    return name != memberNames().end() ? name->second : StringUtils::AddSpacesToCamelCasedString(member);
}

void InspectorField::Describe(TypeOf<InspectorField>& type) { type.Field("Label", &InspectorField::Label); }

void InspectorField::showNameOf(const CustomInspectorValue& value)
{
    Label->Text = NameOf(value.FieldName);
    // A field called Speed gets the tip "tipFieldSpeed". Without such a text, the row gets no tip
    // at all.
    const std::string tip = "tipField" + value.FieldName;
    if (const LocalizationManager* texts = LocalizationManager::Instance(); texts && texts->HasTranslatedString(tip))
        Self().Add<SignTip>().Text = tip;
    // A long name needs a taller row.
    const float needed = Label->PreferredHeight() + roomRoundName;
    // The row only grows here. A name 34 high needs 40: a row of 30 becomes 40, and one of 50
    // stays as it is.
    if (needed > Find<Rectangle>()->Height())
        setLeastHeight(Self(), needed);
    // The label's frame needs the height too. In a toggle list, refreshRows() later uses it as the
    // least height of the row.
    if (Rectangle& frame = *Label->Find<Rectangle>(); needed > frame.Height())
        frame.SetHeight(needed);
}

// Must be called after the value has been set, because its contents are copied to the other
// components here. They are brought in line before the first event, so listeners find all of them
// equal.
void InspectorField::tellChanged(const CustomInspectorValue& value)
{
    // Components of the same class have the same field names, and a level stores only one value for all of them.
    const Component* component = value.GetComponent();
    // A value without a component, or outside a placed object, has no others to update, but the
    // events are sent all the same.
    if (const ObjectPlacedInLevel* placed = component ? component->FindAbove<ObjectPlacedInLevel>() : nullptr)
        for (const auto& other : CustomInspectorValues(placed->GetCustomInspectorValues()))
            if (other.get() != &value && other->IsAt(value.ClassName, value.FieldName))
                other->SetValueFrom(value);
    // Read before the first event, so that whatever its listeners do cannot change which events
    // follow.
    const bool changesVisibility = value.ChangesFieldVisibility;
    DispatchEvent(GlobalEvents::LevelEditorLevelChanged);
    if (changesVisibility)
        DispatchEvent(GlobalEvents::LevelEditorFieldVisibilityChanged);
}

void CustomInspectorInputField::Describe(TypeOf<CustomInspectorInputField>& type)
{
    type.Base<InspectorField>();
    type.Field("InputField", &CustomInspectorInputField::InputField);
    type.Field("NormalBackroundColor", &CustomInspectorInputField::NormalBackroundColor);
    type.Field("AnimatedBackroundColor", &CustomInspectorInputField::AnimatedBackroundColor);
}

void CustomInspectorInputField::Initialize(std::shared_ptr<CustomInspectorValue> value)
{
    // A cast that does not fit gives null. The other methods go by the first pointer that is set,
    // in the order float, int, string.
    _customInspectorFloatValue = std::dynamic_pointer_cast<CustomInspectorFloatValue>(value);
    _customInspectorIntValue = std::dynamic_pointer_cast<CustomInspectorIntValue>(value);
    _customInspectorStringValue = std::dynamic_pointer_cast<CustomInspectorStringValue>(value);
    showNameOf(*value);
    refreshInputContents();
    InputField->Changed.Add({*this, [this](const std::string&) { OnValueChangedFromInspector(); }});
    // If the text is not a number, or the number is too small, show the actual value again.
    InputField->EndEdit.Add({*this, [this](const std::string&) { refreshInputContents(); }});
    listenToPreviews(this, &CustomInspectorInputField::refreshInputContents);
    if (_customInspectorFloatValue && _customInspectorFloatValue->CanBeAnimated())
        if (ObjectPlacedInLevel* placed = value->GetObjectPlacedInLevel())
            placed->AddFloatValueAnimationChangedListener({this, &CustomInspectorInputField::onAnimated});
}

// The placed object can outlive this row, so the listener has to be removed with it. Object and
// method must be the same pair as in Initialize().
void CustomInspectorInputField::OnDestroyed()
{
    if (_customInspectorFloatValue)
        if (ObjectPlacedInLevel* placed = _customInspectorFloatValue->GetObjectPlacedInLevel())
            placed->RemoveFloatValueAnimationChangedListener({this, &CustomInspectorInputField::onAnimated});
}

void CustomInspectorInputField::refreshInputContents()
{
    showing(
        [&]
        {
            if (_customInspectorFloatValue)
            {
                InputField->Kind = TextKind::Decimal;
                // Only the display is rounded. A value of 0.333 appears as 0.33 and keeps its
                // precision until the player edits the text.
                InputField->SetText(Shown(_customInspectorFloatValue->Value));
                refreshBackground();
            }
            else if (_customInspectorIntValue)
            {
                InputField->Kind = TextKind::WholeNumber;
                InputField->SetText(ToText(_customInspectorIntValue->Value));
            }
            else if (_customInspectorStringValue)
            {
                InputField->Kind =
                    _customInspectorStringValue->IsValidationDisabled() ? TextKind::Free : TextKind::LettersAndDigits;
                // A string that has no value looks the same as an empty one.
                InputField->SetText(_customInspectorStringValue->Value.value_or(""));
            }
        });
}

void CustomInspectorInputField::refreshBackground()
{
    const bool isAnimated =
        LevelEditorAnimationManager::Instance()->HasSelectedAnimationWithFloatTrackFor(*_customInspectorFloatValue);
    // The image is optional, and a row without one just shows no sign of the animation.
    if (Image* background = InputField->Find<Image>())
        background->Tint = isAnimated ? AnimatedBackroundColor : NormalBackroundColor;
}

// Returns the number within its bounds and corrects the text where that does not disturb typing.
// With bounds of 5 and 20, typing 1 returns 5 but leaves the text alone, and going on to 12
// returns 12. Typing 25 returns 20 and replaces the text at once, since more digits would not
// help. So the stored value keeps to the bounds even while the text does not.
template <class V, class T>
T CustomInspectorInputField::keepInBounds(const V& value, T number)
{
    T kept = value.HasMinValue() ? std::max(number, value.GetMinValue()) : number;
    // To type "12" where the minimum is 5, players first type a 1. So a number that is too small is corrected only
    // after typing.
    const bool mayBecomeRight = kept > number && InputField->IsTyping();
    // Applied last, so the maximum wins should the two bounds contradict each other.
    if (value.HasMaxValue())
        kept = std::min(kept, value.GetMaxValue());
    // Inside showing(), so that the corrected text does not come back as another edit.
    if (kept != number && !mayBecomeRight)
        showing([&] { InputField->SetText(ToText(kept)); });
    return kept;
}

void CustomInspectorInputField::OnValueChangedFromInspector()
{
    if (isShowing())
        return;
    const std::string text = InputField->Text();
    // The local pointers in this method keep the value alive in case an event in tellChanged()
    // removes the row.
    if (const auto value = _customInspectorFloatValue)
    {
        std::optional<float> number = ToFloat(text);
        // A lone minus sign, for example, is not a number yet. The value stays as it was, and the
        // end of editing shows it again. Infinity and NaN are refused too, because they could not
        // be stored as sensible values.
        if (!number || !std::isfinite(*number))
            return;
        // Keyframe and value both get the limited number and not the typed one.
        number = keepInBounds(*value, *number);
        value->TryAddAnimationKeyFrame(*number);
        value->SetValue(*number);
        // The keyframe may have given the selected animation its first track for this value, which
        // changes the colour.
        refreshBackground();
        tellChanged(*value);
    }
    else if (const auto whole = _customInspectorIntValue)
    {
        const std::optional<int> number = ToInt(text);
        if (!number)
            return;
        // Whole numbers get no keyframe in this row, so there is no background to refresh either.
        whole->SetValue(keepInBounds(*whole, *number));
        tellChanged(*whole);
    }
    else if (const auto words = _customInspectorStringValue)
    {
        words->SetValue(text);
        tellChanged(*words);
    }
}

void CustomInspectorDropdownField::Describe(TypeOf<CustomInspectorDropdownField>& type)
{
    type.Base<InspectorField>();
    type.Field("DropdownField", &CustomInspectorDropdownField::DropdownField);
}

void CustomInspectorDropdownField::Initialize(std::shared_ptr<CustomInspectorValue> value)
{
    _customInspectorIntValue = std::dynamic_pointer_cast<CustomInspectorIntValue>(value);
    _customInspectorStringValue = std::dynamic_pointer_cast<CustomInspectorStringValue>(value);
    showNameOf(*value);
    DropdownField->SetValue(-1); // so that a value which is none of the options can be changed to any of them
    refreshDropDown();
    DropdownField->Changed.Add({*this, [this](int) { OnValueChangedFromInspector(); }});
    listenToPreviews(this, &CustomInspectorDropdownField::refreshDropDown);
}

void CustomInspectorDropdownField::refreshDropDown()
{
    // The row must have been given an int or a string value, since one of the two pointers is used
    // from here on.
    const CustomInspectorValue& value = _customInspectorIntValue
                                            ? static_cast<const CustomInspectorValue&>(*_customInspectorIntValue)
                                            : *_customInspectorStringValue;
    if (!value.GetComponent())
        return; // the component was deleted, and this row is removed at the end of the frame
    // Read again at each refresh. The list must keep the same order as the dropdown's own options,
    // because a chosen position is looked up in it.
    _options = value.GetDropdownOptions(value.FieldName);
    DropdownField->Options.clear();
    for (const DropdownOptionData& option : _options)
        DropdownField->Options.push_back({.Text = _customInspectorIntValue ? nameOfOption(option.Text) : option.Text,
                                          .Picture = option.Picture,
                                          .Data = {}});

    // Strings are found by their text. Numbers are found by IntValue if the first option has one,
    // and otherwise the number is itself the position. With options worth 10, 20 and 30, the value
    // 20 is at position 1. With options that have no numbers, the value 2 means the third one. The
    // first option decides for the whole list, so the options should either all have numbers or
    // all lack them.
    auto place = _options.end();
    if (_customInspectorStringValue)
        place = std::ranges::find_if(_options, [&](const DropdownOptionData& option)
                                     { return option.StringValue == _customInspectorStringValue->Value.value_or(""); });
    else if (!_options.empty() && _options[0].IntValue)
        place = std::ranges::find_if(_options, [&](const DropdownOptionData& option)
                                     { return option.IntValue == _customInspectorIntValue->Value; });
    else if (const int index = _customInspectorIntValue->Value; index >= 0 && index < std::ssize(_options))
        place = _options.begin() + index;
    // Without a match the dropdown keeps its position, which is -1 right after Initialize() has
    // reset it.
    if (place != _options.end())
        showing([&] { DropdownField->SetValue(static_cast<int>(place - _options.begin())); });
    // Needed even if the position is the same, because the option's text or picture may be new.
    DropdownField->RefreshShownValue();
}

void CustomInspectorDropdownField::OnValueChangedFromInspector()
{
    const int chosen = DropdownField->Value();
    // A position of -1 means that nothing is chosen, and one past the end has no option to read.
    if (isShowing() || chosen < 0 || chosen >= std::ssize(_options))
        return;
    // A copy, because a refresh while the value is being set would replace _options.
    const DropdownOptionData option = _options[static_cast<size_t>(chosen)];
    std::shared_ptr<CustomInspectorValue> value = _customInspectorIntValue;
    // The reverse of refreshDropDown(): an option without a number of its own stands for its
    // position.
    if (_customInspectorIntValue)
        _customInspectorIntValue->SetValue(option.IntValue.value_or(chosen));
    else
    {
        value = _customInspectorStringValue;
        _customInspectorStringValue->SetValue(option.StringValue.value_or(""));
    }
    // The value is already set at this point, but other components with the same field follow only
    // in tellChanged().
    DispatchEvent(GlobalEvents::LevelEditorDropdownChanged);
    tellChanged(*value);
}

void CustomInspectorCheckBox::Describe(TypeOf<CustomInspectorCheckBox>& type)
{
    type.Base<InspectorField>();
    type.Field("CheckBox", &CustomInspectorCheckBox::CheckBox);
    type.Field("AnimatedImage", &CustomInspectorCheckBox::AnimatedImage);
    type.Field("NormalBackroundColor", &CustomInspectorCheckBox::NormalBackroundColor);
    type.Field("AnimatedBackroundColor", &CustomInspectorCheckBox::AnimatedBackroundColor);
}

void CustomInspectorCheckBox::Initialize(std::shared_ptr<CustomInspectorValue> value)
{
    // Must be a bool value, because the pointer is used right below.
    _customInspectorBoolValue = std::dynamic_pointer_cast<CustomInspectorBoolValue>(value);
    showNameOf(*value);
    refresh();
    CheckBox->Changed.Add({*this, [this](bool) { OnValueChangedFromInspector(); }});
    if (_customInspectorBoolValue->CanBeAnimated())
        if (ObjectPlacedInLevel* placed = value->GetObjectPlacedInLevel())
            placed->AddBoolValueAnimationChangedListener({this, &CustomInspectorCheckBox::onAnimated});
}

// Undoes the subscription from Initialize(). The first test covers a row that is destroyed before
// it was given a value.
void CustomInspectorCheckBox::OnDestroyed()
{
    if (_customInspectorBoolValue)
        if (ObjectPlacedInLevel* placed = _customInspectorBoolValue->GetObjectPlacedInLevel())
            placed->RemoveBoolValueAnimationChangedListener({this, &CustomInspectorCheckBox::onAnimated});
}

void CustomInspectorCheckBox::refresh()
{
    showing([&] { CheckBox->SetOn(_customInspectorBoolValue->Value); });
    // The colour depends on the selected animation and not on whether the box is checked, so it is
    // worked out separately.
    refreshBackground();
}

void CustomInspectorCheckBox::refreshBackground()
{
    const bool isAnimated =
        LevelEditorAnimationManager::Instance()->HasSelectedAnimationWithBoolTrackFor(*_customInspectorBoolValue);
    if (AnimatedImage)
        AnimatedImage->Tint = isAnimated ? AnimatedBackroundColor : NormalBackroundColor;
}

void CustomInspectorCheckBox::OnValueChangedFromInspector()
{
    if (isShowing())
        return;
    const std::shared_ptr<CustomInspectorBoolValue> value = _customInspectorBoolValue;
    // Read once, so that keyframe and value get the same state even if a refresh sets the box in
    // between.
    const bool isOn = CheckBox->IsOn();
    value->TryAddAnimationKeyFrame(isOn);
    value->SetValue(isOn);
    refreshBackground();
    DispatchEvent(GlobalEvents::LevelEditorCheckboxChanged);
    tellChanged(*value);
}

void CustomInspectorStringToggleChild::Describe(TypeOf<CustomInspectorStringToggleChild>& type)
{
    type.Field("Label", &CustomInspectorStringToggleChild::Label);
    type.Field("Toggle", &CustomInspectorStringToggleChild::Toggle);
}

// The state is set before the listener is added, so filling the list does not count as an edit.
// The listener belongs to the owner, which works out the whole list by itself whenever one toggle
// changes. The lambda refers to the owner, so the owner must exist for as long as the toggle can
// report changes.
void CustomInspectorStringToggleChild::Initialize(CustomInspectorStringToggleListDisplay& owner,
                                                  const std::string& value, const std::string& labelText,
                                                  bool isEnabled)
{
    _value = value;
    Label->Text = labelText;
    Toggle->SetOn(isEnabled);
    Toggle->Changed.Add({owner, [&owner](bool) { owner.OnChildToggleChanged(); }});
}

void CustomInspectorStringToggleListDisplay::Describe(TypeOf<CustomInspectorStringToggleListDisplay>& type)
{
    type.Base<InspectorField>();
    type.Field("ToggleContainer", &CustomInspectorStringToggleListDisplay::ToggleContainer);
    type.Field("ChildTemplate", &CustomInspectorStringToggleListDisplay::ChildTemplate);
    type.Field("UnfoldToggle", &CustomInspectorStringToggleListDisplay::UnfoldToggle);
    type.Field("CountLabel", &CustomInspectorStringToggleListDisplay::CountLabel);
}

void CustomInspectorStringToggleListDisplay::Initialize(std::shared_ptr<CustomInspectorValue> value)
{
    _customInspectorStringValue = std::dynamic_pointer_cast<CustomInspectorStringValue>(value);
    showNameOf(*value);
    for (const ToggleListOption& option : _customInspectorStringValue->GetStringToggleListOptions())
    {
        CustomInspectorStringToggleChild& row =
            App::Current().World.Instantiate(*ChildTemplate, Placement(*ToggleContainer));
        row.Initialize(*this, option.Value, option.DisplayName,
                       _customInspectorStringValue->IsStringToggleOptionSelected(option.Value));
        _childToggles.push_back(row);
    }
    // The option rows were added after this toggle, which belongs below them.
    UnfoldToggle->Self().MakeLast();
    // A list of up to MostUnfolded options is shown in full and needs no toggle.
    UnfoldToggle->Self().SetActive(_childToggles.size() > MostUnfolded);
    UnfoldToggle->Changed.Add({*this, [this](bool) { refreshRows(); }});
    refreshRows();
}

void CustomInspectorStringToggleListDisplay::refreshRows()
{
    const bool showsAll = _childToggles.size() <= MostUnfolded || UnfoldToggle->IsOn();
    // Counts the visible rows, starting at 1 if the unfolding toggle takes up a row itself. For
    // ten options with three chosen, and a MostUnfolded below ten, that makes 4 rows when folded
    // and 11 when unfolded.
    size_t seen = _childToggles.size() > MostUnfolded;
    for (const auto& row : _childToggles)
    {
        const bool isOn = row->Toggle->IsOn();
        // Chosen options stay visible while the list is folded.
        row->Self().SetActive(isOn || showsAll);
        seen += isOn || showsAll;
    }
    showCount();
    const float rowHeight = ChildTemplate->Find<Rectangle>()->SizeBeyondAnchors().Y;
    // The row is at least as high as its label, which showNameOf() may have enlarged for a long
    // name.
    setLeastHeight(Self(), std::max(Label->Find<Rectangle>()->Height(), rowHeight * static_cast<float>(seen)));
}

void CustomInspectorStringToggleListDisplay::showCount()
{
    const auto chosen = std::ranges::count_if(_childToggles, [](const auto& row) { return row->Toggle->IsOn(); });
    CountLabel->Text = std::to_string(chosen) + " / " + std::to_string(_childToggles.size());
}

void CustomInspectorStringToggleListDisplay::OnChildToggleChanged()
{
    const std::shared_ptr<CustomInspectorStringValue> value = _customInspectorStringValue;
    // Starts from the stored text and not from the toggles, so entries without a toggle survive
    // and the order is kept. If "b,x,a" is stored and x has no toggle, switching b off gives
    // "x,a", and switching c on then gives "x,a,c".
    std::vector<std::string> chosen = StringUtils::GetNonEmptySplitOfCommaSeparatedString(value->Value.value_or(""));
    for (const auto& row : _childToggles)
    {
        // Searched again for each row, because adding or erasing an entry makes earlier iterators
        // invalid.
        const auto place = std::ranges::find(chosen, row->GetValue());
        if (row->Toggle->IsOn() && place == chosen.end())
            chosen.push_back(row->GetValue());
        else if (!row->Toggle->IsOn() && place != chosen.end())
            chosen.erase(place);
    }
    // The comma is the separator, so an option that contains one would be read back as two.
    std::string joined;
    for (const std::string& option : chosen)
        joined += (joined.empty() ? "" : ",") + option;
    value->SetValue(joined);
    // Only the count is refreshed. In a folded list, a row that was just switched off stays
    // visible until the next refreshRows(), and can be switched on again right there.
    showCount();
    tellChanged(*value);
}

void CustomInspectorMethodCalledFromAnimationDropdown::Describe(
    TypeOf<CustomInspectorMethodCalledFromAnimationDropdown>& type)
{
    type.Field("DropdownField", &CustomInspectorMethodCalledFromAnimationDropdown::DropdownField);
    type.Field("Label", &CustomInspectorMethodCalledFromAnimationDropdown::Label);
}

void CustomInspectorMethodCalledFromAnimationDropdown::Initialize(ObjectPlacedInLevel& targetObject,
                                                                  std::vector<LevelEditorMethod> methodsToRender)
{
    _targetObject = targetObject;
    _methods = std::move(methodsToRender);
    Label->Text = InspectorField::NameOf("CallMethod");
    refreshDropDown();
    DropdownField->Changed.Add({*this, [this](int) { OnValueChangedFromInspector(); }});
    listenToPreviews(this, &CustomInspectorMethodCalledFromAnimationDropdown::refreshDropDown);
}

void CustomInspectorMethodCalledFromAnimationDropdown::refreshDropDown()
{
    // The object may be gone by the time a preview asks for a refresh.
    if (!_targetObject)
        return;
    const std::string called = LevelEditorAnimationManager::Instance()->GetStringValueForSelectedAnimation(
        *_targetObject, AnimatedPropertyType::CallMethod);
    // Keeps the changes below from reaching OnValueChangedFromInspector(), which would write a
    // keyframe for a method that is merely being shown.
    _isRefreshingDropDown = true;
    // The first option is empty and is shown if no method matches. The methods therefore begin at
    // position 1.
    DropdownField->Options = {{}};
    int chosen = 0;
    for (const LevelEditorMethod& method : _methods)
    {
        // The size before the method is added is the position it is about to get, so the first
        // method gets 1. If several methods share a name, the first one is chosen.
        if (method.MethodName == called && chosen == 0)
            chosen = static_cast<int>(DropdownField->Options.size());
        // The name is not translated, because OnValueChangedFromInspector() writes this very text
        // into the keyframe.
        DropdownField->Options.push_back({.Text = method.MethodName, .Picture = {}, .Data = {}});
    }
    DropdownField->SetValue(chosen);
    DropdownField->RefreshShownValue();
    _isRefreshingDropDown = false;
}

void CustomInspectorMethodCalledFromAnimationDropdown::OnValueChangedFromInspector()
{
    if (_isRefreshingDropDown || !_targetObject)
        return;
    // The text is copied, since a refresh during the call would replace the options it belongs to.
    if (const DropdownOption* chosen = DropdownField->Chosen(); chosen && !chosen->Text.empty())
        LevelEditorAnimationManager::Instance()->AddOrUpdateStringKeyframe(*_targetObject, std::string(chosen->Text),
                                                                           AnimatedPropertyType::CallMethod);
    DispatchEvent(GlobalEvents::LevelEditorLevelChanged);
}

void LevelEditorMethodButton::Describe(TypeOf<LevelEditorMethodButton>& type)
{
    type.Field("NameLabel", &LevelEditorMethodButton::NameLabel);
    type.Method("OnButtonClicked", &LevelEditorMethodButton::OnButtonClicked);
}

void LevelEditorMethodButton::Initialize(const LevelEditorMethod& method)
{
    _levelEditorMethod = method;
    // Only the label is translated. The stored method keeps its real name.
    NameLabel->Text = InspectorField::NameOf(method.MethodName);
}

void CustomInspectorDescriptionBox::Describe(TypeOf<CustomInspectorDescriptionBox>& type)
{
    type.Field("DescriptionLabel", &CustomInspectorDescriptionBox::DescriptionLabel);
}

void CustomInspectorDescriptionBox::RenderDescription(const std::string& text)
{
    DescriptionLabel->Text = text;
    // The height depends on the text, so it is measured after the text has been set.
    setLeastHeight(Self(), GetTextHeight());
}

// A text that is 45 high makes a box of 60.
float CustomInspectorDescriptionBox::GetTextHeight() const
{
    return DescriptionLabel->PreferredHeight() + roomRoundDescription;
}

} // namespace tarnwick
