#pragma once
#include "core/foundation/GlobalEventManager.h"
#include "editor/LevelEditorFilesManager.h"
#include "editor/LevelEditorObjectPlacementManager.h"
#include "flow/GameFlowManager.h"
#include "level/document/LevelEditorDataManager.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "tests/support/game/MenusApp.h"
#include <gtest/gtest.h>

namespace tarnwick
{

/// The level editor with a player at mouse and keyboard. The number of blocks tells which version of a level is open.
struct BlocksTest : testing::Test
{
    MenusApp Game{Hand::Mouse, MenusApp::ForPictures()};

    ~BlocksTest() override { EXPECT_EQ(Game.Errors, std::vector<std::string>()); }

    static LevelEditorDataManager& Levels() { return *LevelEditorDataManager::Instance(); }
    static LevelEditorFilesManager& Tree() { return *LevelEditorFilesManager::Instance(); }
    static size_t CountBlocks() { return LevelEditorObjectPlacementManager::Instance()->GetAllObjectsInLevel().size(); }
    void Open()
    {
        GameFlowManager::Instance()->StartLevelEditorMode();
        Game.Frames(5);
    }
    void AddBlock()
    {
        LevelEditorObjectPlacementManager::Instance()->CreateObjectFromTemplatePath("LevelObjects/Blocks/Block");
        DispatchEvent(GlobalEvents::LevelEditorLevelChanged);
        Game.Frames(2);
    }
};

} // namespace tarnwick
