/*
 * Announces a new clone with the viewer's name and a count, such as CLONE CREATED! (2/4), then
 * plays the panel's intro clip.
 */
#include "ui/twitch/TwitchCloneCreatedUI.h"
#include "core/localization/LocalizationManager.h"
#include "engine/animation/Animator.h"
#include "engine/base/Text.h"
#include "engine/ui/Label.h"

namespace tarnwick
{

void TwitchCloneCreatedUI::Describe(TypeOf<TwitchCloneCreatedUI>& type)
{
    // Show starts no timer: the panel stays open until Hide is called, which this entry lets the
    // clip do.
    type.Method("Hide", &TwitchCloneCreatedUI::Hide).ClipsMayCall();
    type.Field("UsernameLabel", &TwitchCloneCreatedUI::UsernameLabel);
    type.Field("CloneCreatedLabel", &TwitchCloneCreatedUI::CloneCreatedLabel);
}

void TwitchCloneCreatedUI::Show(const std::string& username, int numClones, int maxClones)
{
    const LocalizationManager& texts = *LocalizationManager::Instance();
    Self().SetActive(true);
    UsernameLabel->Text = texts.GetTranslatedString("by") + " " + username;
    CloneCreatedLabel->Text = texts.GetTranslatedString("CLONE CREATED!") + " (" + std::to_string(numClones) + "/" +
                              std::to_string(maxClones) + ")";
    Find<Animator>()->Play("Intro");
}

} // namespace tarnwick
