/*
 * Keeps the tree of scene objects and tells the components what happens to it. Activation and
 * moves settle links and flags first and make their callbacks afterwards, as these may change the
 * tree again. What is destroyed is marked, taken out and handed to the scene, which holds its
 * memory until the frame's end, so pointers gathered before a round of callbacks can still be
 * asked about their state. World matrices are worked out only when read, from the parent down.
 */
#include "engine/scene/scene_object.h"

#include <algorithm>
#include <stdexcept>
#include <utility>

#include "engine/scene/scene.h"
#include "engine/templates/action_call.h"

namespace vorn {
namespace {

template <class T>
auto PlaceOf(std::vector<std::unique_ptr<T>>& list, const T& member) {
  // From the end, where what lives briefly is.
  const auto found =
      std::ranges::find(list.rbegin(), list.rend(), &member, &std::unique_ptr<T>::get);
  // A reverse iterator's base() lies one place further on: for the last of three it is index 3,
  // and 3 - 1 gives 2. The member must be in the list.
  return found.base() - 1;
}

template <class T>
std::unique_ptr<T> TakeOut(std::vector<std::unique_ptr<T>>& list, const T& member) {
  const auto place = PlaceOf(list, member);
  std::unique_ptr<T> taken = std::move(*place);
  list.erase(place);
  return taken;
}

bool SendToAll(const std::vector<Component*>& components, std::string_view action,
               const std::any& argument) {
  bool heard = false;
  for (Component* component : components) {
    // An earlier action may have destroyed this one. With `|=` the rest are still called once one
    // has heard.
    if (!component->IsDestroyed()) heard |= CallAction(*component, action, argument);
  }
  return heard;
}

// What scales `parent` to `world`; `otherwise` along an axis that the parent has flattened.
Vector3 ScaleBelow(Vector3 parent, Vector3 world, Vector3 otherwise) {
  // Parent (2, 0, 4) and world (6, 5, 2) give 3 and 0.5 for x and z, while y falls back on
  // `otherwise`.
  return {parent.x != 0 ? world.x / parent.x : otherwise.x,
          parent.y != 0 ? world.y / parent.y : otherwise.y,
          parent.z != 0 ? world.z / parent.z : otherwise.z};
}

}  // namespace

// ---- Life ----

std::unique_ptr<SceneObject> SceneObject::MakeDetached() {
  return std::unique_ptr<SceneObject>(new SceneObject);
}

SceneObject& SceneObject::Create(std::string name, SceneObject* parent) {
  auto object = MakeDetached();
  object->name = std::move(name);
  if (parent) object->layer = parent->layer;
  return Adopt(std::move(object), parent);
}

SceneObject& SceneObject::ParentOrTop(SceneObject* parent) {
  if (!parent) return *Scene::Current().top_;
  if (parent->IsDestroyed()) throw std::logic_error("The parent is destroyed: " + parent->name);
  return *parent;
}

SceneObject& SceneObject::Adopt(std::unique_ptr<SceneObject> subtree, SceneObject* parent) {
  SceneObject& above = ParentOrTop(parent);
  SceneObject& object = above.Link(std::move(subtree));
  object.UpdateActivation();
  above.TellChildrenChanged();
  return object;
}

void SceneObject::SetLayerOfSubtree(int newLayer) {
  layer = newLayer;
  for (const auto& child : children_) child->SetLayerOfSubtree(newLayer);
}

void SceneObject::SetActive(bool active) {
  if (std::exchange(active_, active) == active) return;
  UpdateActivation();
  if (parent_) parent_->TellChildrenChanged();
}

// The components of the objects whose activation has changed.
struct SceneObject::Activation {
  std::vector<Component*> parentsFirst;
  std::vector<Component*> childrenFirst;
};

// All flags first and the callbacks afterwards, so that these see a sound tree and may change it.
void SceneObject::UpdateActivation(std::span<SceneObject* const> subtrees) {
  Activation changed;
  for (SceneObject* subtree : subtrees) subtree->MarkActivation(changed);
  // parentsFirst holds what went on or off, childrenFirst only what went on. So routines stop
  // before any callback, children are created before their parents, and SwitchIfDue follows when
  // all have had their creation.
  for (Component* component : changed.parentsFirst) {
    if (!component->Object().activeInHierarchy_) component->StopRoutines();
  }
  for (Component* component : changed.childrenFirst) component->CreateIfDue();
  for (Component* component : changed.parentsFirst) component->SwitchIfDue();
}

void SceneObject::MarkActivation(Activation& activation) {
  const bool active = active_ && !leaving_ && parent_ && parent_->activeInHierarchy_;
  // An unchanged result ends the descent, since the objects below depend on those above only
  // through this flag.
  if (std::exchange(activeInHierarchy_, active) == active) return;
  Collect(activation.parentsFirst);
  for (const auto& child : children_) child->MarkActivation(activation);
  if (active) Collect(activation.childrenFirst);
}

void SceneObject::Destroy(float delaySeconds) {
  Scene::Current().DestroyLater(*this, delaySeconds);
}

void SceneObject::DestroyNow() {
  // leaving_ turns away a nested call from a callback, and keeps MarkActivation from switching the
  // subtree on again meanwhile.
  if (IsDestroyed() || std::exchange(leaving_, true)) return;
  if (!parent_) throw std::logic_error("A template's object can't be destroyed: " + name);
  UpdateActivation();

  // A callback may bring more into the subtree, or take something out of it.
  std::vector<Component*> told;
  // Goes round until a pass finds nobody new, which relies on TellDestroyed leaving the component
  // in kEnding. If a callback adds one component, the second pass tells it and the third finds
  // none.
  for (size_t before = SIZE_MAX; before != told.size();) {
    before = told.size();
    for (Component* component : GetAllInChildren<Component>(Inactive::kInclude)) {
      if (component->stage_ == Component::Stage::kEnding) continue;
      // The list dates from the start of the pass, and an earlier callback may have moved this
      // object out.
      if (!component->Object().IsWithin(*this)) continue;
      told.push_back(component);
      component->TellDestroyed();
    }
  }
  for (Component* component : told) {
    // Moved out after it was told: the object lives on, but this component has had its end and
    // goes alone.
    if (!component->Object().IsWithin(*this)) component->Object().Bury(*component);
  }
  if (IsDestroyed()) return;  // with an object above it, meanwhile

  SceneObject& above = *parent_;
  MarkSubtreeDestroyed();
  Scene::Current().Retire(Unlink());
  above.TellChildrenChanged();
}

void SceneObject::MarkSubtreeDestroyed() {
  MarkDestroyed();
  for (const auto& component : components_) component->End();
  for (const auto& child : children_) child->MarkSubtreeDestroyed();
}

// ---- The tree ----

SceneObject* SceneObject::Parent() const {
  return parent_ && !parent_->isTop_ ? parent_ : nullptr;
}

SceneObject& SceneObject::Link(std::unique_ptr<SceneObject> child) {
  child->parent_ = this;
  child->MarkPoseChanged();
  return *children_.emplace_back(std::move(child));
}

std::unique_ptr<SceneObject> SceneObject::Unlink() {
  return TakeOut(std::exchange(parent_, nullptr)->children_, *this);
}

void SceneObject::SetParent(SceneObject* parent, Keep keep) {
  SceneObject& above = ParentOrTop(parent);
  if (IsDestroyed() || &above == parent_) return;
  if (!parent_ || above.IsWithin(*this)) {
    throw std::logic_error(Path() + " can't go below " + above.Path());
  }
  // Read while the old parent still counts, since world values are worked out through parent_.
  const Vector3 position = Position(), scale = Scale();
  const Quaternion rotation = Rotation();
  SceneObject& former = *parent_;
  above.Link(Unlink());
  if (keep == Keep::kWorldPose) {
    SetPosition(position);
    SetRotation(rotation);
    SetLocalScale(ScaleBelow(above.Scale(), scale, scale_));
  }
  UpdateActivation();
  Tell(GetAllInChildren<Component>(Inactive::kInclude), &Component::OnParentChanged);
  former.TellChildrenChanged();
  above.TellChildrenChanged();
}

size_t SceneObject::SiblingIndex() const {
  return parent_ ? PlaceOf(parent_->children_, *this) - parent_->children_.begin() : 0;
}

void SceneObject::SetSiblingIndex(size_t index) {
  if (!parent_) return;
  List& siblings = parent_->children_;
  auto self = TakeOut(siblings, *this);
  // The index counts the siblings without this one: in a, b, c, index 1 for a gives b, a, c. Too
  // large an index makes it the last.
  siblings.insert(siblings.begin() + std::min(index, siblings.size()), std::move(self));
  parent_->TellChildrenChanged();
}

bool SceneObject::IsWithin(const SceneObject& other) const {
  return this == &other || (parent_ && parent_->IsWithin(other));
}

SceneObject* SceneObject::FindChild(std::string_view path) const {
  const size_t slash = path.find('/');
  for (const auto& child : children_) {
    if (child->name != path.substr(0, slash)) continue;
    if (slash == path.npos) return child.get();
    // For "body/arm" the rest is "arm". If this "body" has none, the search goes on to a later
    // sibling of the same name.
    if (SceneObject* found = child->FindChild(path.substr(slash + 1))) return found;
  }
  return nullptr;
}

std::string SceneObject::Path() const {
  return Parent() ? Parent()->Path() + '/' + name : name;
}

void SceneObject::Tell(const std::vector<Component*>& components, void (Component::*news)()) {
  using Stage = Component::Stage;
  for (Component* component : components) {
    // Components in other stages don't hear the news. The stage is asked just before each call,
    // since an earlier callback may have changed it.
    if (component->stage_ == Stage::kCreated || component->stage_ == Stage::kBegun) {
      component->Call(news);
    }
  }
}

void SceneObject::TellChildrenChanged() {
  Tell(GetAll<Component>(), &Component::OnChildrenChanged);
}

// ---- Pose ----

void SceneObject::SetLocalPosition(Vector3 position) {
  if (std::exchange(position_, position) != position) MarkPoseChanged();
}

void SceneObject::SetLocalRotation(Quaternion rotation) {
  if (std::exchange(rotation_, rotation) != rotation) MarkPoseChanged();
}

void SceneObject::SetLocalScale(Vector3 scale) {
  if (std::exchange(scale_, scale) != scale) MarkPoseChanged();
}

Quaternion SceneObject::Rotation() const {
  return parent_ ? parent_->Rotation() * rotation_ : rotation_;
}

Vector3 SceneObject::Scale() const {
  return parent_ ? Scaled(parent_->Scale(), scale_) : scale_;
}

void SceneObject::SetPosition(Vector3 position) {
  // Below an unturned, unscaled parent at (10, 0, 0), world (12, 0, 0) becomes local (2, 0, 0).
  SetLocalPosition(Parent() ? parent_->WorldToLocal().TransformPoint(position) : position);
}

void SceneObject::SetRotation(Quaternion rotation) {
  SetLocalRotation(Parent() ? Inverse(parent_->Rotation()) * rotation : rotation);
}

void SceneObject::LookAt(Vector3 point, Vector3 up) {
  SetRotation(LookRotation(point - Position(), up));
}

void SceneObject::MarkPoseChanged() {
  // A marked object has only marked ones below it, so the walk can stop here. UpdatePose keeps
  // that true by bringing the parent up to date first.
  if (std::exchange(poseChanged_, true)) return;
  for (const auto& child : children_) child->MarkPoseChanged();
}

void SceneObject::UpdatePose() const {
  const Matrix4 local = Matrix4::Pose(position_, rotation_, scale_);
  localToWorld_ = Parent() ? parent_->LocalToWorld() * local : local;
  poseChanged_ = false;
  // Counts recalculations, not moves: several moves between two reads raise it by one.
  ++poseVersion_;
}

// ---- Components ----

Component& SceneObject::Attach(Component::Maker maker) {
  if (IsDestroyed()) throw std::logic_error("No component can be added to the destroyed " + name);
  Component& component = *components_.emplace_back(maker());
  component.object_ = this;
  component.maker_ = maker;
  return component;
}

void SceneObject::Wake(Component& component) {
  component.CreateIfDue();
  component.SwitchIfDue();
}

void SceneObject::Bury(Component& component) {
  if (component.IsDestroyed()) return;
  component.End();
  Scene::Current().Retire(TakeOut(components_, component));
}

bool SceneObject::Send(std::string_view action, const std::any& argument) {
  return SendToAll(GetAll<Component>(), action, argument);
}

bool SceneObject::Broadcast(std::string_view action, const std::any& argument) {
  // The components are gathered before the first action runs, so one that an action adds isn't
  // called this time.
  return SendToAll(GetAllInChildren<Component>(), action, argument);
}

}  // namespace vorn
