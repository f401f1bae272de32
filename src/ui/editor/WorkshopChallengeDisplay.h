#pragma once

#include "ui/editor/WorkshopItemView.h"

namespace tarnwick
{

class Label;

/// The card of a challenge that another player has published.
class WorkshopChallengeDisplay : public WorkshopItemView
{
public:
    /// The status is empty once the challenge is installed and can be played.
    Ref<Label> NameLabel, DescriptionLabel, AuthorLabel, InstallStatusText;
    Ref<Object> ShowWhenNotCompleted, ShowWhenCompleted;
    Ref<Object> LoadingSpinner, PlayButton;
    /// Replaces the buttons if the challenge was made with a newer version of the game.
    Ref<Object> VersionIncompatibleDisplay;
    Ref<Image> ChallengeImage;

    static void Describe(TypeOf<WorkshopChallengeDisplay>& type);

    void Populate(const std::shared_ptr<SteamWorkshopItem>& workshopItem);
    void SetAuthorLabel();
    void SetCurrentVote(bool votedUp, bool votedDown) override;
    void LoadPreviewImage(const std::string& previewImageURL);
    void OnPlayButtonClicked();
    void OnVoteUpClicked() { SetVote(true); }
    void OnVoteDownClicked() { SetVote(false); }

private:
    void refreshAuthor() override { SetAuthorLabel(); }
};

} // namespace tarnwick
