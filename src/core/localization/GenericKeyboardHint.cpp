/*
 * Shows a key's description through the localized field if a translation exists, and otherwise
 * logs the gap and writes the raw text to the label.
 */
#include "core/localization/GenericKeyboardHint.h"
#include "core/localization/LocalizationManager.h"

namespace tarnwick
{

void GenericKeyboardHint::Describe(TypeOf<GenericKeyboardHint>& type)
{
    type.Field("DescriptionLabel", &GenericKeyboardHint::DescriptionLabel);
    type.Field("LocalizedTextField", &GenericKeyboardHint::LocalizedTextField);
}

void GenericKeyboardHint::Show(const std::string& descriptionText)
{
    // The description doubles as the translation ID, so the same string is looked up, handed to
    // the field or shown as it is.
    if (LocalizationManager::Instance()->HasTranslatedString(descriptionText))
    {
        LocalizedTextField->ChangeIDAndTryLocalize(descriptionText);
        return;
    }
    TheLog().Message("<color=red>Keyboard key description text is not localized: " + descriptionText + ".</color>");
    LocalizedTextField->LocalizationID.clear(); // otherwise changing the language would bring the previous hint back
    DescriptionLabel->Text = descriptionText;
}

} // namespace tarnwick
