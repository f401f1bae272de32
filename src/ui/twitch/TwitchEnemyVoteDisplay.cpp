/*
 * Shows one option of the vote together with the names of its voters. Adding or removing a name
 * only updates the count and sets a flag; the next frame then lays out the names in one pass,
 * newest first, however many changes there were. Names beyond the available room are hidden but
 * still count as votes.
 */
#include "ui/twitch/TwitchEnemyVoteDisplay.h"
#include "ai/EnemyFactory.h"
#include "core/input/TweenMover.h"
#include "engine/base/Text.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"
#include "level/objects/LevelObjectEntry.h"
#include "level/objects/LevelObjectsLibraryManager.h"
#include "robot/character/Character.h"
#include "ui/twitch/TwitchUsernameDisplay.h"

namespace tarnwick
{

namespace
{
/// The picture that the level editor uses.
std::shared_ptr<Sprite> pictureInLibrary(const std::string& kind)
{
    // The slash makes the whole file name match, so Bot does not find BigBot.png. Load gets the
    // path without its ending: Enemies/Bot.png becomes Enemies/Bot. Without a match the result is
    // null.
    for (const auto& entry : LevelObjectsLibraryManager::Instance()->GetAllEnemyLevelObjects())
        if (const std::string& path = entry->PreviewPathUnderResources; path.ends_with("/" + kind + ".png"))
            return App::Current().Resources.Load<Sprite>(path.substr(0, path.rfind(".png")));
    return nullptr;
}
} // namespace

void TwitchEnemyVoteDisplay::Describe(TypeOf<TwitchEnemyVoteDisplay>& type)
{
    using T = TwitchEnemyVoteDisplay;
    type.Field("EnemyPortrait", &T::EnemyPortrait);
    type.Field("EnemyNameLabel", &T::EnemyNameLabel);
    type.Field("VoteLetterLabel", &T::VoteLetterLabel);
    type.Field("PickedStatsLabel", &T::PickedStatsLabel);
    type.Field("UsernameTargetPosition", &T::UsernameTargetPosition);
    type.Field("UsernameSpacing", &T::UsernameSpacing);
    type.Field("MostNamesShown", &T::MostNamesShown);
    type.Field("MinDistanceToMoveUserrname", &T::MinDistanceToMoveUserrname);
    type.Field("UsernameMoveHash", &T::UsernameMoveHash);
}

void TwitchEnemyVoteDisplay::Populate(const std::string& voteLetter, EnemyType enemyType, int countInLevel)
{
    _voteLetter = voteLetter;
    _countInLevel = countInLevel;
    _usernameDisplays.clear();
    VoteLetterLabel->Text = voteLetter;
    // If there is no template, the name and portrait stay as they are, but the option keeps its
    // letter and can still be voted for.
    if (const Character* robot = EnemyFactory::Instance()->GetEnemyTemplate(enemyType))
    {
        const std::string kind = EnumName(enemyType);
        EnemyNameLabel->Text = LevelObjectEntry::NameOfThing(kind, robot->CharacterName);
        EnemyPortrait->Picture = robot->CharacterPortraitSprite;
        if (!EnemyPortrait->Picture)
            EnemyPortrait->Sprite = pictureInLibrary(kind);
    }
    else
        TheLog().Error("No robot for the vote: " + EnumName(enemyType));
    onNamesChanged();
}

void TwitchEnemyVoteDisplay::onNamesChanged()
{
    // Four votes for a robot that appears twice in the level give "4/2".
    PickedStatsLabel->Text = Format("{0}/{1}", static_cast<int>(_usernameDisplays.size()), _countInLevel);
    _areUsernamePositionsDirty = true;
}

void TwitchEnemyVoteDisplay::AddUsername(TwitchUsernameDisplay& label)
{
    _usernameDisplays.emplace_back(label);
    label.Self().SetParent(&Self());
    onNamesChanged();
}

void TwitchEnemyVoteDisplay::UnassignUsername(TwitchUsernameDisplay& label)
{
    std::erase(_usernameDisplays, &label);
    onNamesChanged();
}

void TwitchEnemyVoteDisplay::OnFrame()
{
    if (!std::exchange(_areUsernamePositionsDirty, false))
        return;
    Vector2 target = UsernameTargetPosition->AnchoredPosition();
    int place = 0;
    // With room for 3 and the names A, B, C, D from oldest to newest, D goes to the target, C and
    // B follow one offset apart, and A is hidden. If D then leaves, A gets room and is shown
    // again.
    for (auto name = _usernameDisplays.rbegin(); name != _usernameDisplays.rend(); ++name, ++place)
    {
        Object& label = (*name)->Self();
        const bool hasRoom = place < MostNamesShown;
        if (!hasRoom && !label.IsActiveSelf())
            break; // the older names have no room either, and are hidden already
        label.SetActive(hasRoom);
        if (((*name)->Find<Rectangle>()->AnchoredPosition() - target).Length() > MinDistanceToMoveUserrname)
            label.Find<TweenMover>()->AnchoredPositionTo(target, UsernameMoveHash);
        target = target + UsernameSpacing;
    }
}

} // namespace tarnwick
