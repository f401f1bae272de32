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

/// On every object of a level: says which entry of the library it was made of and who it is in its level, and offers
/// the tagged fields and methods of its other components by name. The placement manager adds it to an object that has
/// been created already, so those components find it, and the level's values in their fields, from OnStarted on.
class ObjectPlacedInLevel : public Component
{
public:
    /// Is told the name of a field.
    using FieldListener = Callback<const std::string&>;
    using AnimationListener = Callback<LevelEditorAnimation*>;
    /// Of an object without colliders.
    static constexpr Vector3 FallBackBoundsSize{2, 2, 2};

    std::shared_ptr<tarnwick::LevelObjectEntry> LevelObjectEntry;
    /// By which tracks, triggers and peers find it; 0 until it has one. Who writes it calls OnUniqueIndexDeserialized.
    int UniqueIndex = 0;

    void Initialize(Object& levelRoot);
    void OnDestroyed() override;

    // Who it is.
    void ForceNewUniqueIndex();
    void OnUniqueIndexDeserialized();
    int GetUniqueIndex() const { return UniqueIndex; }
    Object* GetLevelRoot() const { return _levelRoot; }
    bool IsSameObject(const tarnwick::LevelObjectEntry& entry) const;
    void SetDisplayName(std::string name);
    const std::string& GetDisplayName() const { return _displayName; }
    void MakeObjectUnDeletable() { _canBeDeleted = false; }
    bool CanBeDeleted() const { return _canBeDeleted; }
    void OnObjectAboutToBeDeleted();
    /// What was read from a level keeps its ids and names; what was placed or pasted makes new ones.
    void SetLoadedFromSaveFile(bool wasLoaded) { _wasLoadedFromSaveFile = wasLoaded; }
    bool WasLoadedFromSaveFile() const { return _wasLoadedFromSaveFile; }

    // Values and methods, in the order of the components and of their fields.
    const CustomInspectorValues& GetCustomInspectorValues() const { return _customInspectorValues; }
    const std::vector<LevelEditorMethod>& GetLevelEditorMethods() const { return _levelEditorMethods; }
    const std::vector<LevelEditorMethod>& GetMethodsCalledFromAnimation() const { return _methodsCalledFromAnimation; }
    /// After code has written tagged fields itself: all three lists are made anew.
    void SetTunableValuesToObjectsCurrentState();
    /// What matches no value in address and kind is passed over; of two that match, the later wins.
    void SetCustomInspectorValuesFromData(const CustomInspectorValues& stored);
    void SetCustomInspectorIntValue(std::string_view className, std::string_view fieldName, int value);
    void SetCustomInspectorBoolValue(std::string_view className, std::string_view fieldName, bool value);
    void SetCustomInspectorStringValue(std::string_view className, std::string_view fieldName, std::string value);
    /// Null when the first value at that address is of another kind, too.
    CustomInspectorFloatValue* GetFloatValue(std::string_view className, std::string_view fieldName) const;
    CustomInspectorBoolValue* GetBoolValue(std::string_view className, std::string_view fieldName) const;
    /// Told in the editor only.
    void AddValueChangedListener(FieldListener listener) { _valueChangeListeners.push_back(std::move(listener)); }
    void OnValueSetOnObject(const std::string& fieldName);
    const LevelEditorMethod* GetMethodCalledFromAnimation(std::string_view methodName) const;
    void ExecuteMethodFromAnimation(std::string_view methodName);

    // Measures.
    /// Around its solid colliders, and those triggers that the editor can take hold of.
    Bounds CalculateGlobalBounds() const;
    /// Measured once, unturned and without its scale.
    const Bounds& GetLocalBounds() const { return _localBounds; }
    Vector3 GetCenterOfBoundsPosition() const;
    /// The middle of its underside, by which the editor moves it.
    Vector3 GetGlobalMoveCenterPosition() const;
    static Vector3 GetCenterOfObjects(const std::vector<Ref<ObjectPlacedInLevel>>& levelObjects,
                                      bool useMoveCenter = false);
    Vector3 GetPointOnBoundsInDirection(const Vector3& direction) const;
    Vector3 GetWorldPositionOfLocalPointOpposite(const Vector3& localDirection) const;
    float GetCrossSectionWorldLength() const;
    std::optional<Bounds> GetGlobalRendererBounds() const;
    /// Where it can be picked although it has no collider that the editor counts: what is seen of it. None for others.
    std::optional<Bounds> GetBoundsWithoutBody() const;

    // How it looks while it is selected; with a selected child only that limb does.
    void ChangeToSelectionVisuals();
    void ChangeToNotSelectedVisuals();
    void RefreshSelectionVisuals();
    bool IsCurrentlySelected() const { return _hasSelectionVisuals; }
    void SetChildTransformSelected(std::string_view childName);
    bool HasChildTransformSelected() const { return _selectedChildTransform; }
    Object& GetSelectedChildOrRootTransform() const;
    /// Empty without one.
    std::string GetSelectedChildName() const;

    // Skins; see ReplaceMaterial.
    void SwapMaterialOut(const std::shared_ptr<Material>& newMaterial, const Colour& color, float glowAmount,
                         float metallic, float smoothness, float alpha, bool isColorSelectionMaterial,
                         bool isGlowMaterial, bool isTransparentMaterial);
    void SetGlowAmountOfMaterial(const Colour& color, float glowAmount);

    // While an animation is edited, what is about to change is remembered, and what has changed becomes a key.
    void OnPositionAboutToChange();
    void OnRotationAboutToChange();
    void OnScaleAboutToChange();
    void OnFloatValueAboutToChangeFromAnimation(const std::string& className, const std::string& fieldName);
    void OnBoolValueAboutToChangeFromAnimation(const std::string& className, const std::string& fieldName);
    void OnPositionChanged();
    void OnRotationChanged();
    void OnScaleChanged();
    /// Of position, rotation or scale; throws std::logic_error for any other. What it is now, if nothing changed it.
    Vector3 GetValueBeforeAnimation(AnimatedPropertyType propertyType) const;
    void RestoreValuesChangedByAnimation();

    // What animations do to it, in play too.
    void SetFloatValueFromAnimation(const std::string& className, const std::string& fieldName, float value);
    void SetBoolValueFromAnimation(const std::string& className, const std::string& fieldName, bool value);
    /// Shows in the inspector what the key of a frame says.
    void SetStringValueFromAnimation(const std::string& className, const std::string& fieldName,
                                     const std::string& value);
    /// What changes meanwhile, nobody has entered.
    bool IsTakingValuesFromAnimation() const { return _isTakingValuesFromAnimation; }
    void AddFloatValueAnimationChangedListener(FieldListener listener);
    void RemoveFloatValueAnimationChangedListener(const FieldListener& listener);
    void AddBoolValueAnimationChangedListener(FieldListener listener);
    void RemoveBoolValueAnimationChangedListener(const FieldListener& listener);
    /// These two take the same listener only once.
    void AddAnimationStartedListener(AnimationListener listener);
    void AddAnimationStoppedListener(AnimationListener listener);
    void OnAnimationStarted(LevelEditorAnimation* animation);
    void OnAnimationStopped(LevelEditorAnimation* animation);

    /// The components whose tags count: those of the object and of what is switched on below it. For templates too.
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
    /// Those that skins and the selection may change.
    std::vector<MeshRenderer*> cachedRenderers();
    void giveSelectionMaterial(MeshRenderer& renderer);
    static void remember(Remembered& before, const Vector3& value);

    Ref<Object> _levelRoot;
    std::string _displayName;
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
    /// The angles alone would not bring it back to the last digit, and the level would be another.
    Quaternion _turnBeforeAnimation;
    std::map<Address, float> _floatValuesBeforeAnimation;
    std::map<Address, bool> _boolValuesBeforeAnimation;
    std::map<Address, std::string> _stringValuesBeforeAnimation;
    bool _isTakingValuesFromAnimation = false;
    std::vector<FieldListener> _floatValueAnimationChangeListeners, _boolValueAnimationChangeListeners;
    std::vector<AnimationListener> _animationStartedListeners, _animationStoppedListeners;
};

} // namespace tarnwick
