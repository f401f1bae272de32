#pragma once
#include "engine/world/Callback.h"
#include "level/objects/CustomInspectorValue.h"
#include "level/objects/LevelObjectEntry.h"
#include "level/timeline/AnimatedPropertyType.h"

namespace tarnwick
{

class LevelEditorAnimation;
class Material;
class MeshRenderer;

/// On every object of a level. Stores which library entry the object was created from and its identity within the
/// level, and gives access by name to the tagged fields and methods of its other components. The placement manager adds
/// it after the object has been created. The other components can therefore rely on it, and on the level's values in
/// their fields, only from OnStarted on.
class ObjectPlacedInLevel : public Component
{
public:
    /// Receives the name of the field.
    using FieldListener = Callback<const std::string&>;
    using AnimationListener = Callback<LevelEditorAnimation*>;
    /// The size of an object without colliders.
    static constexpr Vector3 FallBackBoundsSize{2, 2, 2};

    std::shared_ptr<tarnwick::LevelObjectEntry> LevelObjectEntry;
    /// Tracks, triggers and peers use it to find the object; 0 until one is assigned. Call OnUniqueIndexDeserialized
    /// after writing it.
    int UniqueIndex = 0;

    void Initialize(Object& levelRoot);
    void OnDestroyed() override;

    // Identity.
    void ForceNewUniqueIndex();
    void OnUniqueIndexDeserialized();
    int GetUniqueIndex() const { return UniqueIndex; }
    /// The index by which peers mean this object in their events. Two levels can be loaded at the same time, and both
    /// count their objects from 1.
    int GetNetworkIndex() const;
    Object* GetLevelRoot() const { return _levelRoot; }
    bool IsSameObject(const tarnwick::LevelObjectEntry& entry) const;
    /// Gives the object a name of its own.
    void SetDisplayName(std::string name);
    /// In the editor, objects without a name of their own are called as in the library, in the player's language.
    std::string GetDisplayName() const;
    void MakeObjectUnDeletable() { _canBeDeleted = false; }
    bool CanBeDeleted() const { return _canBeDeleted; }
    void OnObjectAboutToBeDeleted();
    /// Objects read from a level keep their ids and names. Objects that were placed or pasted get new ones.
    void SetLoadedFromSaveFile(bool wasLoaded) { _wasLoadedFromSaveFile = wasLoaded; }
    bool WasLoadedFromSaveFile() const { return _wasLoadedFromSaveFile; }

    // Values and methods, in the order of the components and their fields.
    const CustomInspectorValues& GetCustomInspectorValues() const { return _customInspectorValues; }
    const std::vector<LevelEditorMethod>& GetLevelEditorMethods() const { return _levelEditorMethods; }
    const std::vector<LevelEditorMethod>& GetMethodsCalledFromAnimation() const { return _methodsCalledFromAnimation; }
    /// Call this after code has written to tagged fields directly. Rebuilds all three lists.
    void SetTunableValuesToObjectsCurrentState();
    /// Ignores stored values without a counterpart of the same name and type. If two match, the last one wins.
    void SetCustomInspectorValuesFromData(const CustomInspectorValues& stored);
    void SetCustomInspectorIntValue(std::string_view className, std::string_view fieldName, int value);
    void SetCustomInspectorBoolValue(std::string_view className, std::string_view fieldName, bool value);
    void SetCustomInspectorStringValue(std::string_view className, std::string_view fieldName, std::string value);
    /// Also null if the first value with that name has another type.
    CustomInspectorFloatValue* GetFloatValue(std::string_view className, std::string_view fieldName) const;
    CustomInspectorBoolValue* GetBoolValue(std::string_view className, std::string_view fieldName) const;
    /// Listeners are called in the editor only.
    void AddValueChangedListener(FieldListener listener) { _valueChangeListeners.push_back(std::move(listener)); }
    void OnValueSetOnObject(const std::string& fieldName);
    const LevelEditorMethod* GetMethodCalledFromAnimation(std::string_view methodName) const;
    void ExecuteMethodFromAnimation(std::string_view methodName);

    // Size and position.
    /// The bounding box of its solid colliders and of those triggers that the editor treats as solid. It does not reach
    /// below the object's lowest visible point, or its origin if that is lower.
    Bounds CalculateGlobalBounds() const;
    /// Measured once, without rotation or scale.
    const Bounds& GetLocalBounds() const { return _localBounds; }
    Vector3 GetCenterOfBoundsPosition() const;
    /// The centre of its underside. The editor uses it as the reference point when moving objects.
    Vector3 GetGlobalMoveCenterPosition() const;
    static Vector3 GetCenterOfObjects(const std::vector<Ref<ObjectPlacedInLevel>>& levelObjects,
                                      bool useMoveCenter = false);
    Vector3 GetPointOnBoundsInDirection(const Vector3& direction) const;
    Vector3 GetWorldPositionOfLocalPointOpposite(const Vector3& localDirection) const;
    float GetCrossSectionWorldLength() const;
    std::optional<Bounds> GetGlobalRendererBounds() const;
    /// The visible extent of an object without any collider that the editor recognises, so that it can still be picked.
    /// Empty for all other objects.
    std::optional<Bounds> GetBoundsWithoutBody() const;

    // Appearance while selected. If a child is selected, only that limb is highlighted.
    void ChangeToSelectionVisuals();
    void ChangeToNotSelectedVisuals();
    void RefreshSelectionVisuals();
    bool IsCurrentlySelected() const { return _hasSelectionVisuals; }
    void SetChildTransformSelected(std::string_view childName);
    bool HasChildTransformSelected() const { return _selectedChildTransform; }
    Object& GetSelectedChildOrRootTransform() const;
    /// Empty if no child is selected.
    std::string GetSelectedChildName() const;

    // Skins; see ReplaceMaterial.
    void SwapMaterialOut(const std::shared_ptr<Material>& newMaterial, const Colour& color, float glowAmount,
                         float metallic, float smoothness, float alpha, bool isColorSelectionMaterial,
                         bool isGlowMaterial, bool isTransparentMaterial);
    void SetGlowAmountOfMaterial(const Colour& color, float glowAmount);

    // While an animation is being edited, the AboutToChange functions remember the old value, and the Changed functions
    // create a key.
    void OnPositionAboutToChange();
    void OnRotationAboutToChange();
    void OnScaleAboutToChange();
    void OnFloatValueAboutToChangeFromAnimation(const std::string& className, const std::string& fieldName);
    void OnBoolValueAboutToChangeFromAnimation(const std::string& className, const std::string& fieldName);
    void OnPositionChanged();
    void OnRotationChanged();
    void OnScaleChanged();
    /// For position, rotation or scale; throws std::logic_error for any other type. Returns the current value if no
    /// animation has changed it.
    Vector3 GetValueBeforeAnimation(AnimatedPropertyType propertyType) const;
    void RestoreValuesChangedByAnimation();

    // Changes made by animations, also in play.
    void SetFloatValueFromAnimation(const std::string& className, const std::string& fieldName, float value);
    void SetBoolValueFromAnimation(const std::string& className, const std::string& fieldName, bool value);
    /// Shows the value of the current frame's key in the inspector.
    void SetStringValueFromAnimation(const std::string& className, const std::string& fieldName,
                                     const std::string& value);
    /// While true, changes come from an animation and not from the user.
    bool IsTakingValuesFromAnimation() const { return _isTakingValuesFromAnimation; }
    void AddFloatValueAnimationChangedListener(FieldListener listener);
    void RemoveFloatValueAnimationChangedListener(const FieldListener& listener);
    void AddBoolValueAnimationChangedListener(FieldListener listener);
    void RemoveBoolValueAnimationChangedListener(const FieldListener& listener);
    /// These two ignore a listener that has already been added.
    void AddAnimationStartedListener(AnimationListener listener);
    void AddAnimationStoppedListener(AnimationListener listener);
    void OnAnimationStarted(LevelEditorAnimation* animation);
    void OnAnimationStopped(LevelEditorAnimation* animation);

    /// The components whose tagged members count: those on the object itself and on its active descendants. Also works
    /// for templates.
    static std::vector<Component*> ComponentsWithValues(Object& object);

private:
    struct Remembered
    {
        bool Has = false;
        Vector3 Value;
    };
    using Address = std::pair<std::string, std::string>;

    CustomInspectorValue* firstValueAt(std::string_view className, std::string_view fieldName) const;
    template <class V, class T>
    void setAll(std::string_view className, std::string_view fieldName, const T& value);
    void measureLocalBounds();
    /// The renderers whose material may be replaced by skins and by the selection.
    std::vector<MeshRenderer*> cachedRenderers();
    void giveSelectionMaterial(MeshRenderer& renderer);
    static void remember(Remembered& before, const Vector3& value);

    Ref<Object> _levelRoot;
    std::optional<std::string> _ownName;
    bool _canBeDeleted = true;
    bool _wasLoadedFromSaveFile = false;
    CustomInspectorValues _customInspectorValues;
    std::vector<LevelEditorMethod> _levelEditorMethods, _methodsCalledFromAnimation;
    std::vector<FieldListener> _valueChangeListeners;

    Bounds _localBounds;
    std::map<Ref<MeshRenderer>, std::shared_ptr<Material>> _currentlySelectedRenderersToOriginalMaterials;
    std::optional<std::vector<Ref<MeshRenderer>>> _cachedRenderers;
    bool _hasSelectionVisuals = false;
    Ref<Object> _selectedChildTransform;

    Remembered _positionBeforeAnimation, _rotationBeforeAnimation, _scaleBeforeAnimation;
    /// Kept in addition to the angles, which would not restore the rotation exactly. The level would then count as
    /// changed.
    Quaternion _turnBeforeAnimation;
    std::map<Address, float> _floatValuesBeforeAnimation;
    std::map<Address, bool> _boolValuesBeforeAnimation;
    std::map<Address, std::string> _stringValuesBeforeAnimation;
    bool _isTakingValuesFromAnimation = false;
    std::vector<FieldListener> _floatValueAnimationChangeListeners, _boolValueAnimationChangeListeners;
    std::vector<AnimationListener> _animationStartedListeners, _animationStoppedListeners;
};

} // namespace tarnwick
