#pragma once
#include "core/localization/LocalizationManager.h"

namespace tarnwick
{

/// Makes a button switch the game to its language.
class ChangeLanguageButton : public Component
{
public:
    std::string LanguageCode;
    /// Shown while this is the current language.
    Ref<Object> Mark;

    static void Describe(TypeOf<ChangeLanguageButton>& type)
    {
        type.Field("LanguageCode", &ChangeLanguageButton::LanguageCode);
        type.Field("Mark", &ChangeLanguageButton::Mark);
        type.Method("OnChangeLanguageBottonClicked", &ChangeLanguageButton::OnChangeLanguageBottonClicked);
    }
    void OnChangeLanguageBottonClicked() { LocalizationManager::Instance()->SetCurrentLanguage(LanguageCode); }

    void OnFrame() override
    {
        const bool isSpoken = LocalizationManager::Instance()->GetCurrentLanguageCode() == LanguageCode;
        if (Mark && Mark->IsActiveSelf() != isSpoken)
            Mark->SetActive(isSpoken);
    }
};

} // namespace tarnwick
