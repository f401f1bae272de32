/*
 * Fills the level editor with a grid of objects around the origin, taking four templates in turn.
 */
#include "tests/support/game/FullEditor.h"
#include "flow/GameFlowManager.h"
#include "level/objects/ObjectPlacedInLevel.h"

namespace tarnwick
{

LevelEditorObjectPlacementManager::Objects OpenFullEditor(TestApp& game, int count, int inARow, float apart)
{
    GameFlowManager::Instance()->StartLevelEditorMode();
    game.Frames(5);
    LevelEditorObjectPlacementManager::Objects all;
    const char* things[] = {"Blocks/Block", "Props/Cargo/Crate", "Blocks/Wedge", "Props/Ruins/Column"};
    // Half the grid's size in cells. With count 400, inARow 20 and apart 2, both are 10, so object
    // 0 lands at (-20, 0, -20) and object 21, in column 1 of row 1, at (-18, 0, -18). inARow must
    // not be 0.
    const float left = static_cast<float>(inARow) / 2, front = static_cast<float>(count / inARow) / 2;
    for (int i = 0; i < count; ++i)
    {
        ObjectPlacedInLevel* placed = LevelEditorObjectPlacementManager::Instance()->CreateObjectFromTemplatePath(
            std::string("LevelObjects/") + things[i % 4]);
        placed->Self().SetPosition(
            Vector3(static_cast<float>(i % inARow) - left, 0, static_cast<float>(i / inARow) - front) * apart);
        all.push_back(*placed);
        if (i % 200 == 199)
            game.Frames();
    }
    game.Frames(5);
    return all;
}

} // namespace tarnwick
