#pragma once
#include "core/foundation/Singleton.h"

namespace tarnwick
{

/// Two switches for experimental releases, set in the scene.
class ExperimentalBranchManager : public Singleton<ExperimentalBranchManager>
{
public:
    bool IsExperimentalBranch = false;
    bool ShowChapter5 = false;

    static void Describe(TypeOf<ExperimentalBranchManager>& type)
    {
        type.Field("IsExperimentalBranch", &ExperimentalBranchManager::IsExperimentalBranch);
        type.Field("ShowChapter5", &ExperimentalBranchManager::ShowChapter5);
    }
};

} // namespace tarnwick
