#pragma once
#include "core/foundation/Singleton.h"
#include "level/document/LevelEditorLevelObject.h"

namespace tarnwick
{

class Material;
class Texture;

/// Makes and knows the placed objects of all levels, in every mode. In the editor it also owns the level's root and the
/// selection: picking, dragging, the clipboard and deleting.
class LevelEditorObjectPlacementManager : public Singleton<LevelEditorObjectPlacementManager>
{
public:
    using Objects = std::vector<Ref<ObjectPlacedInLevel>>;

    /// What selected objects wear.
    std::shared_ptr<Material> SelectedMaterialTemplate;
    /// Shows how near the player must come for an enemy to move.
    Ref<Object> EnemyMoveRangePreviewTemplate;

    static void Describe(TypeOf<LevelEditorObjectPlacementManager>& type);

    // In every mode.
    /// This version of the game has a template for it.
    static bool IsKnown(const LevelObjectEntry& entry);
    /// Without a unique index yet. Null, with an error in the log, unless the entry names a template of the library's
    /// folder; null without a word for no entry.
    ObjectPlacedInLevel* PlaceObjectInLevelRoot(const std::shared_ptr<LevelObjectEntry>& objectPlacedLevelObjectEntry,
                                                Object& levelRoot);
    void ResetLevelObjectCount();
    void OnExistingUniqueIndexLoaded(int uniqueIndex);
    int GetNextUniqueIndex();
    void RemoveObjectfromAllObjectList(ObjectPlacedInLevel& objectPlaced);
    /// Of several with that index the one placed first; or none.
    ObjectPlacedInLevel* GetObjectWithID(int targetObjectID, const Object* levelRoot) const;
    /// Below whatever root, in the order of placing.
    const Objects& GetAllObjectsInLevel() const { return _allObjectsInLevel; }
    /// Without the enemies of the difficulties that are not being edited.
    Objects GetAllObjectsInLevelSameDifficultyGroup() const;
    /// Among the active ones.
    bool HasExistingObjectInLevel(const LevelObjectEntry& entry) const;

    /// When the editor starts; all that follows needs it.
    void Initialize();
    void OnFrame() override;
    void OnDestroyed() override;
    Object* GetLevelRoot() const { return _levelRoot; }
    /// Below the editor's root, with a new index; null for a path that the library does not have.
    ObjectPlacedInLevel* CreateObjectFromTemplatePath(std::string_view path);
    bool IsHidingSpecialObjects() const { return _isHidingSpecialObjects; }
    void SetIsHidingSpecialObjects(bool value);

    // The selection.
    void Select(ObjectPlacedInLevel& objectToSelect, bool deselectAllAnimationTracks = true);
    /// Further ones. The rest of the editor hears of them together.
    void SelectAll(const Objects& objectsToSelect);
    void Deselect(ObjectPlacedInLevel& objectToDeselect);
    void DeselectEverything();
    /// For those who select something else right after.
    void TemporarilyDeselectEverything();
    /// Panels that will be needed again stay open.
    bool IsDeselectingButGoingToReselect() const { return _isDeselectingButGoingToReselect; }
    void SelectObjectWithID(int targetObjectID, const Object* levelRoot, bool deselectAllAnimationTracks,
                            std::string_view childNameToSelect = {});
    void DeselectEnemiesOfWrongDifficultyIndex();
    /// Those that the active tool may not touch.
    void DeselectIncompatibleObjects();
    /// In the order of selecting.
    const Objects& GetSelectedSceneObjects() const { return _selectedSceneObjects; }
    bool HasObjectsSelected() const { return !_selectedSceneObjects.empty(); }
    bool HasEnemySelected() const;
    bool HasSelectionThatCanBeAssignedToSections() const;
    /// What a selected object wears that has this texture, or none.
    const std::shared_ptr<Material>& GetSelectedMaterial(const std::shared_ptr<Texture>& texture);
    /// All zero for none.
    Bounds CalculateSelectedObjectsBounds() const;

    // Dragging.
    void StartDraggingFromLibrary();
    void StopDragging();
    bool IsDraggingObjectsFreely() const { return _isDragging; }

    // The clipboard. Copies appear exactly on their originals.
    void CopyCurrentSelection();
    void PasteCurrentSelection();
    void DuplicateCurrentSelection();
    void ClearCopiedObjects() { _copiedObjects.clear(); }
    /// Asks first.
    void DeleteCurrentSelection();

private:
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
    void placeCopies(const std::vector<LevelEditorLevelObject>& snapshots);
    void onConfirmDelete();

    Objects _allObjectsInLevel;
    /// By level root and index; made anew at the first question after any change.
    mutable std::map<std::pair<const Object*, int>, Ref<ObjectPlacedInLevel>> _objectsByID;
    int _currentMaxUniqueIndex = 0;

    Ref<Object> _levelRoot;
    Objects _selectedSceneObjects;
    /// By texture: whatever wears the same is drawn together.
    std::map<std::shared_ptr<Texture>, std::shared_ptr<Material>> _selectedMaterials;
    std::vector<LevelEditorLevelObject> _copiedObjects;
    bool _isDeselectingButGoingToReselect = false;
    bool _isDragging = false, _hasCreatedObjectsBeingPlaced = false;
    /// In pixels, from the pointer to where the dragged object stands.
    Vector2 _draggingMouseOffset;
    /// Until the pointer leaves that place.
    std::optional<Vector2> _dragBeginsAt;
    Ref<ObjectPlacedInLevel> _objectSelectedOnButtonDown;
    bool _shouldSynchSelectionToKeyframesNextFrame = false;
    bool _isHidingSpecialObjects = false;
};

} // namespace tarnwick
