#include "ui/story/EndChapterPanel.h"

#include "core/foundation/ExperimentalBranchManager.h"
#include "core/foundation/SceneTransitionManager.h"
#include "core/localization/LocalizedTextField.h"
#include "flow/records/MetagameProgressManager.h"
#include "ui/widgets/MenuHelpers.h"

namespace tarnwick
{

void EndChapterPanel::Describe(TypeOf<EndChapterPanel>& type)
{
    type.Base<ChapterEnding>();
    type.Field("GoToMainMenu", &EndChapterPanel::GoToMainMenu);
    type.Field("ButtonLabel", &EndChapterPanel::ButtonLabel);
}

void EndChapterPanel::Show()
{
    ChapterEnding::Show();
    const ExperimentalBranchManager* branch = ExperimentalBranchManager::Instance();
    if (!ButtonLabel || !branch || branch->ShowChapter5 ||
        !MetagameProgressManager::Instance()->CurrentProgressHasReached(MetagameProgress::P9_ArrivedInSolarSystem))
        return;
    GoToMainMenu = true;
    if (LocalizedTextField* translation = ButtonLabel->Find<LocalizedTextField>())
        translation->DontTranslateText = true;
    ButtonLabel->Text = Translated("Main Menu");
}

void EndChapterPanel::OnMainMenuClicked()
{
    if (!GoToMainMenu)
        return ChapterEnding::OnMainMenuClicked();
    Hide();
    SceneTransitionManager::Instance()->DisconnectAndExitToMainMenu();
}

} // namespace tarnwick
