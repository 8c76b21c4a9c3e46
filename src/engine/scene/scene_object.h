// A node of the scene: a pose, children in order, and the components that make it something.
// Space is left-handed, with y up and z forward; one unit is a tile, angles are in degrees.
#pragma once

#include <any>
#include <array>
#include <concepts>
#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/component.h"
#include "engine/scene/handle.h"
#include "foundation/math/matrix4.h"
#include "foundation/math/quaternion.h"

namespace vorn {

enum class Inactive { kSkip, kInclude };  // objects, in a search
enum class Keep { kWorldPose, kLocalPose };

class SceneObject final : public Tracked {
 public:
  using List = std::vector<std::unique_ptr<SceneObject>>;

  // An active, empty object: the last child of `parent` and on its layer, or the last root.
  static SceneObject& Create(std::string name, SceneObject* parent = nullptr);

  std::string name;
  std::string tag;
  int layer = 0;  // see layers.h
  void SetLayerOfSubtree(int newLayer);

  // ---- Life ----
  bool IsActive() const { return active_; }  // its own flag
  bool IsActiveInHierarchy() const { return activeInHierarchy_; }
  void SetActive(bool active);

  // With all below it: at the frame's end, after so much game time.
  void Destroy(float delaySeconds = 0);
  void DestroyNow();

  bool survivesSceneLoads = false;  // counts for a root

  // ---- The tree ----
  SceneObject* Parent() const;  // null for a root
  // To loop over them while they change, go by index.
  const List& Children() const { return children_; }
  // It becomes the last child, or the last root. Throws for a parent that is below it or destroyed.
  void SetParent(SceneObject* parent, Keep keep = Keep::kWorldPose);
  size_t SiblingIndex() const;
  void SetSiblingIndex(size_t index);
  bool IsWithin(const SceneObject& other) const;  // it is `other` or below it

  SceneObject* FindChild(std::string_view path) const;  // "body/arm"; inactive ones too
  std::string Path() const;                             // the names from its root down

  // ---- Pose, relative to the parent ----
  Vector3 LocalPosition() const { return position_; }
  Quaternion LocalRotation() const { return rotation_; }
  Vector3 LocalScale() const { return scale_; }
  void SetLocalPosition(Vector3 position);
  void SetLocalRotation(Quaternion rotation);
  void SetLocalScale(Vector3 scale);

  // ---- Pose in the world ----
  Vector3 Position() const { return LocalToWorld().Translation(); }
  Quaternion Rotation() const;
  Vector3 Scale() const;  // exact unless something turned lies below an uneven scale
  void SetPosition(Vector3 position);
  void SetRotation(Quaternion rotation);
  Vector3 Forward() const { return Rotation() * kViewForward; }
  void LookAt(Vector3 point, Vector3 up = kViewUp);

  const Matrix4& LocalToWorld() const {
    if (poseChanged_) UpdatePose();
    return localToWorld_;
  }
  Matrix4 WorldToLocal() const { return Inverse(LocalToWorld()); }
  // Differs from the last answer if it or anything above it has moved since.
  uint32_t PoseVersion() const { return LocalToWorld(), poseVersion_; }

  // ---- Components, by class or interface. `Get` gives the first, or null ----
  const std::vector<std::unique_ptr<Component>>& Components() const { return components_; }

  // On an active object it is created and enabled inside this call, after `setUp(component)`.
  template <std::derived_from<Component> T, std::invocable<T&> SetUp>
  T& Add(SetUp setUp) {
    T& component = static_cast<T&>(Attach(&MakeComponent<T>));
    setUp(component);
    Wake(component);
    return component;
  }
  template <std::derived_from<Component> T>
  T& Add() {
    return Add<T>([](T&) {});
  }
  template <std::derived_from<Component> T>
  T& GetOrAdd() {
    T* component = Get<T>();
    return component ? *component : Add<T>();
  }

  template <class T>
  T* Get() const {
    for (const auto& component : components_) {
      if (T* match = dynamic_cast<T*>(component.get())) return match;
    }
    return nullptr;
  }
  template <class T>
  std::vector<T*> GetAll() const {
    std::vector<T*> found;
    Collect(found);
    return found;
  }

  // These begin with this object, active or not, and go depth first.
  template <class T>
  T* GetInChildren(Inactive inactive = Inactive::kSkip) const {
    if (T* own = Get<T>()) return own;
    for (const auto& child : children_) {
      if (!child->IsSearched(inactive)) continue;
      if (T* found = child->GetInChildren<T>(inactive)) return found;
    }
    return nullptr;
  }
  template <class T>
  std::vector<T*> GetAllInChildren(Inactive inactive = Inactive::kSkip) const {
    std::vector<T*> found;
    CollectInChildren(found, inactive);
    return found;
  }
  template <class T>
  T* GetInParents() const {
    T* own = Get<T>();
    return own || !parent_ ? own : parent_->GetInParents<T>();
  }

  // ---- Messages: calls the action of that name on each component that declares one ----
  // Both give whether any did. The second reaches the active objects below as well.
  bool Send(std::string_view action, const std::any& argument = {});
  bool Broadcast(std::string_view action, const std::any& argument = {});

 private:
  friend Component;
  friend class Scene;
  friend class TemplateBuilder;
  friend class Twins;

  SceneObject() = default;
  static std::unique_ptr<SceneObject> MakeDetached();

  bool IsSearched(Inactive inactive) const { return active_ || inactive == Inactive::kInclude; }
  template <class T>
  void Collect(std::vector<T*>& found) const {
    for (const auto& component : components_) {
      if (T* match = dynamic_cast<T*>(component.get())) found.push_back(match);
    }
  }
  template <class T>
  void CollectInChildren(std::vector<T*>& found, Inactive inactive) const {
    Collect(found);
    for (const auto& child : children_) {
      if (child->IsSearched(inactive)) child->CollectInChildren(found, inactive);
    }
  }

  // These four make no callback.
  Component& Attach(Component::Maker maker);
  SceneObject& Link(std::unique_ptr<SceneObject> child);
  std::unique_ptr<SceneObject> Unlink();
  void Bury(Component& component);

  // Takes in a subtree that is in no scene yet, and wakes it.
  static SceneObject& Adopt(std::unique_ptr<SceneObject> subtree, SceneObject* parent);
  static SceneObject& ParentOrTop(SceneObject* parent);
  static void Wake(Component& component);
  void MarkSubtreeDestroyed();

  struct Activation;
  static void UpdateActivation(std::span<SceneObject* const> subtrees);
  void UpdateActivation() { UpdateActivation(std::array{this}); }
  void MarkActivation(Activation& activation);
  static void Tell(const std::vector<Component*>& components, void (Component::*news)());
  void TellChildrenChanged();

  void MarkPoseChanged();
  void UpdatePose() const;

  SceneObject* parent_ = nullptr;  // a root's is the scene's hidden top object
  List children_;
  std::vector<std::unique_ptr<Component>> components_;
  bool active_ = true;
  bool activeInHierarchy_ = false;
  bool leaving_ = false;  // DestroyNow is under way
  bool isTop_ = false;

  Vector3 position_;
  Quaternion rotation_;
  Vector3 scale_{1, 1, 1};
  mutable bool poseChanged_ = true;  // then also in all below
  mutable uint32_t poseVersion_ = 0;
  mutable Matrix4 localToWorld_;
};

}  // namespace vorn
