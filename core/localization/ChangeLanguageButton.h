#pragma once
#include "core/localization/LocalizationManager.h"

namespace tarnwick
{

/// Lets a button switch the game to its language.
class ChangeLanguageButton : public Component
{
public:
    std::string LanguageCode;

    static void Describe(TypeOf<ChangeLanguageButton>& type)
    {
        type.Field("LanguageCode", &ChangeLanguageButton::LanguageCode);
        type.Method("OnChangeLanguageBottonClicked", &ChangeLanguageButton::OnChangeLanguageBottonClicked);
    }
    void OnChangeLanguageBottonClicked() { LocalizationManager::Instance()->SetCurrentLanguage(LanguageCode); }
};

} // namespace tarnwick
