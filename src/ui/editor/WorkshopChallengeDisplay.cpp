/*
 * Fills a card for one workshop challenge and starts it on request. Populate hands the item to the
 * base class, which handles author, votes and info button, and then sets the texts, the won state
 * and the install state. If the challenge can't be started, the card swaps its buttons for the
 * incompatibility notice.
 */
#include "ui/editor/WorkshopChallengeDisplay.h"

#include "editor/SteamWorkshopItem.h"
#include "editor/challenges/ChallengeManager.h"
#include "editor/challenges/WorkshopChallengeManager.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "ui/widgets/MenuHelpers.h"

namespace tarnwick
{

void WorkshopChallengeDisplay::Describe(TypeOf<WorkshopChallengeDisplay>& type)
{
    using T = WorkshopChallengeDisplay;
    type.Base<WorkshopItemView>();
    type.Field("NameLabel", &T::NameLabel);
    type.Field("DescriptionLabel", &T::DescriptionLabel);
    type.Field("AuthorLabel", &T::AuthorLabel);
    type.Field("InstallStatusText", &T::InstallStatusText);
    type.Field("ShowWhenNotCompleted", &T::ShowWhenNotCompleted);
    type.Field("ShowWhenCompleted", &T::ShowWhenCompleted);
    type.Field("LoadingSpinner", &T::LoadingSpinner);
    type.Field("PlayButton", &T::PlayButton);
    type.Field("VersionIncompatibleDisplay", &T::VersionIncompatibleDisplay);
    type.Field("ChallengeImage", &T::ChallengeImage);
    type.Method("OnPlayButtonClicked", &T::OnPlayButtonClicked);
    type.Method("OnVoteUpClicked", &T::OnVoteUpClicked);
    type.Method("OnVoteDownClicked", &T::OnVoteDownClicked);
}

void WorkshopChallengeDisplay::Populate(const std::shared_ptr<SteamWorkshopItem>& workshopItem)
{
    // Comes first because it stores the item that the author label, the votes and the play button
    // rely on.
    setItem(workshopItem);
    NameLabel->Text = workshopItem->Title;
    DescriptionLabel->Text = workshopItem->Description;
    // Completed challenges are looked up by text, so the numeric workshop ID is turned into its
    // decimal digits.
    const bool isWon =
        ChallengeManager::Instance()->HasCompletedChallenge(std::to_string(workshopItem->WorkshopItemID));
    ShowWhenCompleted->SetActive(isWon);
    ShowWhenNotCompleted->SetActive(!isWon);
    // An empty folder means that the download isn't finished: the card shows the status text and
    // no play button. This is read once per call, so the card needs another Populate to pick up a
    // finished download.
    const bool isInstalled = !workshopItem->Folder.empty();
    InstallStatusText->Text = isInstalled ? "" : Translated("workshopDownloading");
    PlayButton->SetActive(isInstalled);
    VersionIncompatibleDisplay->SetActive(false);
    LoadPreviewImage(workshopItem->PreviewURL);
}

void WorkshopChallengeDisplay::SetAuthorLabel() { AuthorLabel->Text = authorText(); }

void WorkshopChallengeDisplay::SetCurrentVote(bool votedUp, bool votedDown)
{
    // Stricter than the base class, which handles each thumb by itself: nothing is tinted here
    // unless the card is active and has both thumbs.
    if (Self().IsActive() && ThumbsUpButton && ThumbsDownButton)
        WorkshopItemView::SetCurrentVote(votedUp, votedDown);
}

void WorkshopChallengeDisplay::LoadPreviewImage(const std::string& previewImageURL)
{
    loadPicture(previewImageURL, ChallengeImage, LoadingSpinner);
}

void WorkshopChallengeDisplay::OnPlayButtonClicked()
{
    if (WorkshopChallengeManager::Instance()->StartChallengeFromWorkshop(_workshopItem))
        return;
    PlayButton->SetActive(false);
    ThumbsUpButton->Self().SetActive(false);
    ThumbsDownButton->Self().SetActive(false);
    InfoButton->SetActive(false);
    VersionIncompatibleDisplay->SetActive(true);
}

} // namespace tarnwick
