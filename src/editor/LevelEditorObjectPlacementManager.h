#pragma once
#include "core/foundation/Singleton.h"
#include "editor/LevelEditorFilesManager.h"
#include "level/document/LevelEditorLevelData.h"

namespace tarnwick
{

class Material;
class Texture;

/// Creates and tracks the placed objects of all levels, in every mode. In the editor, it also owns the level's root and
/// the selection: picking, dragging, the clipboard and deleting.
class LevelEditorObjectPlacementManager : public Singleton<LevelEditorObjectPlacementManager>
{
public:
    using Objects = std::vector<Ref<ObjectPlacedInLevel>>;

    /// The material for selected objects.
    std::shared_ptr<Material> SelectedMaterialTemplate;
    /// Shows how close players must come before an enemy starts to move.
    Ref<Object> EnemyMoveRangePreviewTemplate;

    static void Describe(TypeOf<LevelEditorObjectPlacementManager>& type);

    // In every mode.
    /// True if this version of the game has a template for the entry.
    static bool IsKnown(const LevelObjectEntry& entry);
    /// Does not assign a unique index yet. Returns null and logs an error if the entry does not name a template in the
    /// library's folder. Returns null silently if there is no entry.
    ObjectPlacedInLevel* PlaceObjectInLevelRoot(const std::shared_ptr<LevelObjectEntry>& objectPlacedLevelObjectEntry,
                                                Object& levelRoot);
    void ResetLevelObjectCount();
    void OnExistingUniqueIndexLoaded(int uniqueIndex);
    /// For an object that is saved with the level again, but not in the scene. Its number and its room stay taken.
    void KeepPlaceOf(const LevelEditorLevelObject& unknown);
    int GetNextUniqueIndex();
    void RemoveObjectfromAllObjectList(ObjectPlacedInLevel& objectPlaced);
    /// If several objects have that index, returns the one that was placed first. Null if there is none.
    ObjectPlacedInLevel* GetObjectWithID(int targetObjectID, const Object* levelRoot) const;
    /// Below any root, in the order in which they were placed.
    const Objects& GetAllObjectsInLevel() const { return _allObjectsInLevel; }
    /// Excludes the enemies of difficulties that are not being edited.
    Objects GetAllObjectsInLevelSameDifficultyGroup() const;
    /// Considers only active objects.
    bool HasExistingObjectInLevel(const LevelObjectEntry& entry) const;
    /// False if another such object would exceed a limit. The level could be saved then, but never opened again.
    bool HasRoomFor(const LevelObjectEntry& entry) const { return !limitReachedBy(entry); }

    /// Called when the editor starts. Everything below requires it.
    void Initialize();
    void OnFrame() override;
    Object* GetLevelRoot() const { return _levelRoot; }
    /// Creates the object below the editor's root, with a new index. Returns null if the library does not have that
    /// path. If the level has no room for it, tells the player why, and returns null.
    ObjectPlacedInLevel* CreateObjectFromTemplatePath(std::string_view path);
    bool IsHidingSpecialObjects() const { return _isHidingSpecialObjects; }
    void SetIsHidingSpecialObjects(bool value);

    // The selection.
    void Select(ObjectPlacedInLevel& objectToSelect, bool deselectAllAnimationTracks = true);
    /// Adds to the selection. The rest of the editor is notified only once.
    void SelectAll(const Objects& objectsToSelect);
    void Deselect(ObjectPlacedInLevel& objectToDeselect);
    void DeselectEverything();
    /// For callers that select something else immediately afterwards.
    void TemporarilyDeselectEverything();
    /// While true, panels that will be needed again stay open.
    bool IsDeselectingButGoingToReselect() const { return _isDeselectingButGoingToReselect; }
    void SelectObjectWithID(int targetObjectID, const Object* levelRoot, bool deselectAllAnimationTracks,
                            std::string_view childNameToSelect = {});
    void DeselectEnemiesOfWrongDifficultyIndex();
    /// Deselects the objects that the active tool cannot change.
    void DeselectIncompatibleObjects();
    /// In the order in which they were selected.
    const Objects& GetSelectedSceneObjects() const { return _selectedSceneObjects; }
    bool HasObjectsSelected() const { return !_selectedSceneObjects.empty(); }
    bool HasEnemySelected() const;
    bool HasSelectionThatCanBeAssignedToSections() const;
    /// The material of selected objects that have this texture. The texture may be null.
    const std::shared_ptr<Material>& GetSelectedMaterial(const std::shared_ptr<Texture>& texture);
    /// All zero if nothing is selected.
    Bounds CalculateSelectedObjectsBounds() const;

    // Dragging.
    void StartDraggingFromLibrary();
    /// Also deletes the object, if it is already in the level.
    void CancelDraggingFromLibrary();
    void StopDragging();
    bool IsDraggingObjectsFreely() const { return _isDragging; }

    // The clipboard. Copies appear exactly where the originals are. Objects that are copied together stay connected:
    // the copied zone starts the copied animation, which moves the copied gate. All other connections stay as they are,
    // except that an animation forgets them in another level. The clipboard survives playtests: with no undo, it may be
    // the author's way back.
    void CopyCurrentSelection();
    void PasteCurrentSelection();
    void DuplicateCurrentSelection();
    /// Call this when keyframes are copied instead. IsCopyFromAnotherLevel then refers to them.
    void ClearCopiedObjects();
    /// True if the objects or keyframes that were copied last belong to another level than the one that is open.
    static bool IsCopyFromAnotherLevel();
    /// Tells the clipboard where its objects come from now. An empty path means that the level or folder was deleted.
    static void OnFileMoved(const LevelFileEntry& moved, const std::string& newPath);
    /// Asks for confirmation.
    void DeleteCurrentSelection();

private:
    const LevelEditorLevelData::Limit* limitReachedBy(const LevelObjectEntry& entry) const;
    static void tellThatItIsFull(const LevelEditorLevelData::Limit& limit);
    ObjectPlacedInLevel* placeNew(const std::shared_ptr<LevelObjectEntry>& entry);
    static bool isOfEditedDifficulty(const ObjectPlacedInLevel& placed);
    bool isSelected(const ObjectPlacedInLevel* placed) const;
    void addToSelection(const Objects& objects);
    void onLevelOpened();
    void onKeyframesSelected() { _shouldSynchSelectionToKeyframesNextFrame = true; }
    void selectObjectsOfKeyframes();
    void onPress();
    void drag();
    std::vector<LevelEditorLevelObject> snapshotsOfSelection() const;
    void placeCopies(const std::vector<LevelEditorLevelObject>& snapshots, bool isInAnotherLevel);
    void reserveCopiedIndices();
    void onConfirmDelete();

    Objects _allObjectsInLevel;
    LevelEditorLevelData::Amounts _amounts;
    /// Maps a level's root and a unique index to the object. Rebuilt at the first lookup after any change.
    mutable std::map<std::pair<const Object*, int>, Ref<ObjectPlacedInLevel>> _objectsByID;
    int _currentMaxUniqueIndex = 0;

    Ref<Object> _levelRoot;
    Objects _selectedSceneObjects;
    /// Keyed by texture. Objects that share a material are drawn together.
    std::map<std::shared_ptr<Texture>, std::shared_ptr<Material>> _selectedMaterials;
    bool _isDeselectingButGoingToReselect = false;
    bool _isDragging = false, _hasCreatedObjectsBeingPlaced = false;
    /// Offset in pixels from the pointer to the dragged object.
    Vector2 _draggingMouseOffset;
    /// Where the drag started. Reset once the pointer has moved away.
    std::optional<Vector2> _dragBeginsAt;
    Ref<ObjectPlacedInLevel> _objectSelectedOnButtonDown;
    bool _shouldSynchSelectionToKeyframesNextFrame = false;
    bool _isHidingSpecialObjects = false;
};

} // namespace tarnwick
