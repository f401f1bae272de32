#pragma once
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class AchievementUIEntry;
class Animator;
class Button;
class Image;
class Label;
class LocalizedTextField;

/// Lists all achievements, page by page, with the player's progress. Those achieved since the player last looked are
/// highlighted.
class AchievementProgressUI : public GamePanel
{
public:
    Ref<AchievementUIEntry> AchievementUIEntryTemplate;
    Ref<Object> AchievementsContainer;
    Ref<Image> ProgressBarFillImage;
    Ref<Label> ProgressPercentageLabel;
    Ref<LocalizedTextField> AchievementsHeader;
    int AchievementsPerPage = 1;
    /// Holds the highlighted achievements.
    Ref<Animator> NewAchievementBG;
    /// One per page.
    std::vector<Ref<Button>> TabButtons;

    static void Describe(TypeOf<AchievementProgressUI>& type);

    void Show();
    void Hide() override;
    void OnTabButton1Pressed() { showPage(0); }
    void OnTabButton2Pressed() { showPage(1); }
    void OnTabButton3Pressed() { showPage(2); }

private:
    void showPage(int page);
    void present(const std::vector<AchievementUIEntry*>& rows);
};

} // namespace tarnwick
