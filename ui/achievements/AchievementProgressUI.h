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

/// All achievements, page by page, and how far the player is. What he has done since he last looked comes forward.
class AchievementProgressUI : public GamePanel
{
public:
    Ref<AchievementUIEntry> AchievementUIEntryTemplate;
    Ref<Object> AchievementsContainer;
    Ref<Image> ProgressBarFillImage;
    Ref<Label> ProgressPercentageLabel;
    Ref<LocalizedTextField> AchievementsHeader;
    int AchievementsPerPage = 1;
    /// Holds those that come forward.
    Ref<Animator> NewAchievementBG;
    /// One a page.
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
