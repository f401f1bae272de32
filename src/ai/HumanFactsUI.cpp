/*
 * Fills the labels of the card from the current human and lets the camera draw them. The events
 * registered in OnCreated lead to refresh, which activates the parent and moves the deadline that
 * OnFrame checks.
 */
#include "ai/HumanFactsUI.h"
#include "ai/HumanFactsManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/localization/LocalizationManager.h"
#include "engine/base/Text.h"
#include "engine/render/Camera.h"
#include "engine/ui/Label.h"
#include "flow/LevelManager.h"

namespace tarnwick
{

namespace
{
constexpr double secondsToShowFacts = 0.5;
} // namespace

void HumanFactsUI::Describe(TypeOf<HumanFactsUI>& type)
{
    type.Field("NextHumanLabel", &HumanFactsUI::NextHumanLabel);
    type.Field("NameLabel", &HumanFactsUI::NameLabel);
    type.Field("OccupationLabel", &HumanFactsUI::OccupationLabel);
    type.Field("AgeLabel", &HumanFactsUI::AgeLabel);
    type.Field("FavColorLabel", &HumanFactsUI::FavColorLabel);
    type.Field("cam", &HumanFactsUI::cam);
}

void HumanFactsUI::OnCreated()
{
    for (Event<> change : {GlobalEvents::GameRestarted, GlobalEvents::HumanFactsGenerated,
                           GlobalEvents::ArenaLiftArrived, GlobalEvents::LevelSpawned, GlobalEvents::UILanguageChanged})
        GlobalEventManager::Instance()->AddEventListener(change, this, &HumanFactsUI::refresh);
    timeToDisable = Time().UnscaledNow + secondsToShowFacts;
}

void HumanFactsUI::refresh()
{
    // Until the translations are ready the card stays as it is, and a later event has to fill it.
    const LocalizationManager* texts = LocalizationManager::Instance();
    if (!texts || !texts->IsInitialized())
        return;
    Self().Parent()->SetActive(true);
    NextHumanLabel->Text =
        texts->GetTranslatedString(LevelManager::Instance()->HasPassedFirstLevel() ? "Current Human:" : "Next Human:");

    const HumanFactsManager& humans = *HumanFactsManager::Instance();
    const HumanFactSet* human = humans.GetCurrentHumanFacts();
    // Without a human, only the heading changes and the camera does not draw.
    if (!human)
        return;
    NameLabel->Text = human->GetFullName();
    // A woman with the occupation "Baker" gets the text "FEMALE_Baker", a man "Baker", so an
    // occupation needs a translation under both ids.
    OccupationLabel->Text = texts->GetTranslatedString((human->GenderIsFemale ? "FEMALE_" : "") + human->Occupation);
    AgeLabel->Text = ToText(human->Age);
    const HumanFavouriteColor& colour = humans.GetFavColor(human->FavouriteColorIndex);
    FavColorLabel->Text = texts->GetTranslatedString(colour.ColorName);
    FavColorLabel->Tint = humans.GetTextColorForColor(colour);
    // Counts from the latest refresh, so events in quick succession keep the parent active for
    // longer.
    timeToDisable = Time().UnscaledNow + secondsToShowFacts;
    // Comes last, so that the picture contains all the labels set above.
    cam->Draw();
}

void HumanFactsUI::OnFrame()
{
    if (timeToDisable < Time().UnscaledNow)
        Self().Parent()->SetActive(false);
}

} // namespace tarnwick
