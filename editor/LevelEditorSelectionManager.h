#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"

namespace tarnwick
{

struct LevelObjectEntry;

/// Knows what is selected in the editor's library and among its files.
class LevelEditorSelectionManager : public Singleton<LevelEditorSelectionManager>
{
public:
    void ClearFileAndLibrarySelections() { NotYet(); }
    /// Or none.
    virtual std::shared_ptr<LevelObjectEntry> GetSelectedLibraryItem() const
    {
        NotYet();
        return nullptr;
    }
};

} // namespace tarnwick
