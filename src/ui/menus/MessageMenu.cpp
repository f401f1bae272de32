#include "ui/menus/MessageMenu.h"

#include "core/input/InputManager.h"
#include "core/localization/LocalizedTextField.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Label.h"
#include "engine/ui/Selectable.h"
#include "ui/widgets/MenuHelpers.h"

namespace tarnwick
{

namespace
{
void giveOwnText(Label& label, const std::string& text)
{
    label.Text = text;
    if (LocalizedTextField* translation = label.Find<LocalizedTextField>())
        translation->DontTranslateText = true;
}
} // namespace

void MessageMenu::Describe(TypeOf<MessageMenu>& type)
{
    using T = MessageMenu;
    type.Field("_background", &T::_background);
    type.Field("_title", &T::_title);
    type.Field("_description", &T::_description);
    type.Field("_okButton", &T::_okButton);
    type.Field("_enableButton", &T::_enableButton);
    type.Field("_disableButton", &T::_disableButton);
    type.Method("OnPressedButton", &T::OnPressedButton);
}

Label& MessageMenu::DescriptionField() const { return *_description; }

Label& MessageMenu::OkButtonText() const { return *_okButton->FindBelow<Label>(Look::Everywhere); }

Label& MessageMenu::EnableButtonText() const { return *_enableButton->FindBelow<Label>(Look::Everywhere); }

Label& MessageMenu::DisableButtonText() const { return *_disableButton->FindBelow<Label>(Look::Everywhere); }

void MessageMenu::SetOkButtonText(const std::string& newOkButtonText) { giveOwnText(OkButtonText(), newOkButtonText); }

void MessageMenu::SetEnableDisableButtonsText(const std::string& newEnableButtonText,
                                              const std::string& newDisableButtonText)
{
    giveOwnText(EnableButtonText(), newEnableButtonText);
    giveOwnText(DisableButtonText(), newDisableButtonText);
}

void MessageMenu::Show(const Args& args)
{
    _title->Text = args.Title.value_or(_title->Text);
    _description->Text = args.Description.value_or(_description->Text);
    _title->Markup = _description->Markup = args.HasMarkup;
    _layout = args.ButtonLayout;
    _onOkPressed = args.OnButtonPressed;
    _hideOnBackButtonPress = args.HideOnBackButtonPress;
    _backButtonMeans = args.BackButtonMeans;

    const bool hasOne = _layout == ButtonLayout::OkButton, hasTwo = _layout == ButtonLayout::EnableDisableButtons;
    _okButton->Self().SetActive(hasOne);
    _enableButton->Self().SetActive(hasTwo);
    _disableButton->Self().SetActive(hasTwo);
    if (hasOne && args.OkButtonText)
        SetOkButtonText(*args.OkButtonText);
    if (hasTwo && args.LeftButtonText && args.RightButtonText)
        SetEnableDisableButtonsText(*args.LeftButtonText, *args.RightButtonText);
    _background->Tint = args.OutlineColor.value_or(_okButton->Colours.Normal);

    if (const InputManager* input = InputManager::Instance(); input && !Self().IsActiveSelf())
        _lastControllerTarget = input->GetControllerSelectTarget();
    Self().SetActive(true);
    if (Interface* toolkit = App::Current().Find<Interface>(); toolkit && hasTwo)
        toolkit->IgnoreDoublePress();
    if (hasOne || hasTwo)
        FocusOn(hasOne ? *_okButton : *_enableButton);
}

void MessageMenu::Hide(PressedButton invokeOnPressAction)
{
    const bool wasOpen = Self().IsActiveSelf();
    Self().SetActive(false);
    const Ref<Object> before = std::exchange(_lastControllerTarget, nullptr);
    if (before && before->IsActive())
        FocusOn(before);
    else if (const InputManager* input = InputManager::Instance(); input && wasOpen)
        if (const Selectable* topmost = input->FindFirstSelectableInDirection({0, -1, 0}))
            FocusOn(*topmost);

    const Callback<PressedButton> callback = std::exchange(_onOkPressed, {});
    if (invokeOnPressAction != PressedButton::None)
        callback(invokeOnPressAction);
}

void MessageMenu::OnEscapePressed()
{
    if (_hideOnBackButtonPress && Self().IsActiveSelf())
        Hide(_backButtonMeans                                ? *_backButtonMeans
             : _layout == ButtonLayout::EnableDisableButtons ? PressedButton::Disable
             : _layout == ButtonLayout::OkButton             ? PressedButton::Ok
                                                             : PressedButton::None);
}

} // namespace tarnwick
