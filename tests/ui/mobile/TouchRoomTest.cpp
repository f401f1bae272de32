#include "engine/render/Screen.h"
#include "engine/ui/Image.h"
#include "tests/support/game/MenusApp.h"
#include "ui/mobile/MobileCtrLib.h"
#include <gtest/gtest.h>

namespace tarnwick
{

TEST(TouchRoom, PanelsInAFightCoverNoButtonForThumbs)
{
    MenusApp game(Hand::Finger);
    game.BeginRun();
    Object& thumbs = MobileCtrLib::Instance()->Self();
    for (const auto& [width, height] : {std::pair{1280, 720}, std::pair{1024, 768}, std::pair{2520, 1080}})
    {
        game.Kept<Screen>() = {width, height};
        game.Frames(3);
        for (const char* panel :
             {"CloneUI", "EnergyUI", "UpgradeAvailable", "ControlsHint", "DifficultyShiftUI", "TimeAttackUI",
              "KillFeedUI", "CoopUpgradeTimerUI", "CoopWaiting", "Multiplayer1v1UI/Status", "Multiplayer1v1UI/Notice",
              "RateLastLevelUI/Voting", "TwitchModeSidebar", "TwitchWorkshopSuggestionUI", "TwitchSkipCurrentLevelHint",
              "SaveIndicator", "MatchNews"})
        {
            Object& shown = game.Element(panel);
            const bool wasActive = shown.IsActiveSelf();
            shown.SetActive(true);
            game.Frames();
            std::vector<const Object*> parts;
            for (const Image* picture : shown.AllBelow<Image>(Look::Everywhere))
                parts.push_back(&picture->Self());
            if (parts.empty())
                parts.push_back(&shown); // it has only a text, or is filled during the fight
            for (const Object* part : parts)
                for (const char* name : {"Hint", "QuickMove", "Attack", "SecondAttack", "Jump", "Ability", "NextWeapon",
                                         "Use", "Emote", "Pause"})
                {
                    const Rect a = part->Find<Rectangle>()->OnScreen(),
                               b = thumbs.FindNamed(name)->Find<Rectangle>()->OnScreen();
                    EXPECT_FALSE(a.X < b.X + b.Width && b.X < a.X + a.Width && a.Y < b.Y + b.Height &&
                                 b.Y < a.Y + a.Height)
                        << width << ": " << part->Path() << " covers " << name;
                }
            shown.SetActive(wasActive);
        }
    }
}

} // namespace tarnwick
