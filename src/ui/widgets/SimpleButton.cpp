#include "ui/widgets/SimpleButton.h"

#include "core/localization/LocalizedTextField.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"

namespace tarnwick
{

void SimpleButton::Describe(TypeOf<SimpleButton>& type)
{
    using T = SimpleButton;
    type.Field("_button", &T::_button);
    type.Field("_background", &T::_background);
    type.Field("_text", &T::_text);
    type.Field("_localizedText", &T::_localizedText);
}

Button* SimpleButton::Button() const { return _button; }

void SimpleButton::SetBackgroundColor(const Colour& color) { _background->Tint = color; }

void SimpleButton::SetText(const std::string& text) { _text->Text = text; }

void SimpleButton::SetLocalizationId(const std::string& id)
{
    if (_localizedText)
        _localizedText->ChangeIDAndTryLocalize(id);
}

void SimpleSpriteButton::Describe(TypeOf<SimpleSpriteButton>& type)
{
    type.Field("UpSprite", &SimpleSpriteButton::UpSprite);
    type.Field("DownSprite", &SimpleSpriteButton::DownSprite);
    type.Field("DisabledSprite", &SimpleSpriteButton::DisabledSprite);
}

void SimpleSpriteButton::show(const std::shared_ptr<Sprite>& sprite)
{
    FindBelow<Image>(Look::Everywhere)->Sprite = sprite;
}

void SimpleSpriteButton::Enable()
{
    _isOn = true;
    show(UpSprite);
}

void SimpleSpriteButton::Disable(bool changeLabel)
{
    _isOn = false;
    if (changeLabel)
        show(DisabledSprite);
}

void SimpleSpriteButton::OnPointerDown()
{
    if (_isOn)
        show(DownSprite);
}

void SimpleSpriteButton::OnPointerUp()
{
    if (!_isOn)
        return;
    show(UpSprite);
    _buttonPressedListener();
}

} // namespace tarnwick
