/*
 * A click hands LanguageCode to the LocalizationManager, and OnFrame compares that code with the
 * manager's current one to show or hide Mark. The button keeps no state of its own, so a switch
 * made elsewhere moves the mark too.
 */
#pragma once
#include "core/localization/LocalizationManager.h"

namespace tarnwick
{

/// Lets a button switch the game to its language.
class ChangeLanguageButton : public Component
{
public:
    std::string LanguageCode;
    /// Shown while the game speaks it.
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
        // SetActive is called just when the state differs, not on every frame.
        if (Mark && Mark->IsActiveSelf() != isSpoken)
            Mark->SetActive(isSpoken);
    }
};

} // namespace tarnwick
