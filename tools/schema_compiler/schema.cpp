/*
 * Gathers the relations between records across all files, then answers questions about them. The
 * constructor fills the maps of databases, families and kinds and the set of inherited records,
 * and nothing changes them afterwards. Derivation has two sources: a message extension makes its
 * type a kind of the extended record, and a field marked as base makes its type the parent.
 * References are resolved by name against the tables of a database, and a wrong one ends the
 * compilation.
 */
#include "schema_compiler/schema.h"

#include <algorithm>

#include "veskel/options.pb.h"

namespace vorn {
namespace {

// Walks depth first and lists a record only after all it needs from the same file. The schema is
// held by reference and must outlive the walk.
class Ordering {
 public:
  Ordering(const Schema& schema, const FileDescriptor* file) : schema_(schema), file_(file) {}

  void Add(const Descriptor* record) {
    // Records of other files come in by their headers. Marking a record before its fields are
    // walked ends rings: if A holds B and B holds A, starting from A lists B first.
    if (record->file() != file_ || !visited_.insert(record).second) return;
    if (const Descriptor* parent = schema_.ParentOf(record)) Add(parent);
    for (int i = 0; i < record->field_count(); ++i) {
      const FieldDescriptor* field = record->field(i);
      if (const Descriptor* nested = field->message_type()) Add(nested);
      // An enum inside a record can be named only once that record's class is defined, so its
      // owner has to come first too.
      if (field->enum_type() && field->enum_type()->containing_type()) {
        Add(field->enum_type()->containing_type());
      }
    }
    records.push_back(record);
  }

  std::vector<const Descriptor*> records;

 private:
  const Schema& schema_;
  const FileDescriptor* file_;
  std::set<const Descriptor*> visited_;
};

}  // namespace

Schema::Schema(const std::vector<const FileDescriptor*>& files) {
  for (const FileDescriptor* file : files) {
    for (int i = 0; i < file->extension_count(); ++i) AddKind(file->extension(i));
    for (int i = 0; i < file->message_type_count(); ++i) {
      const Descriptor* record = file->message_type(i);
      if (IsDatabase(record)) databases_[record->name()] = record;
      for (const FieldDescriptor* field : FieldsByNumber(record)) {
        if (field->options().GetExtension(veskel::base)) inherited_.insert(field->message_type());
      }
    }
  }
}

// ---- Families ----

void Schema::AddKind(const FieldDescriptor* extension) {
  // Extensions that carry a plain value declare no kind, and neither do those of the veskel
  // package itself.
  if (!extension->message_type() || extension->file()->package() == "veskel") return;
  const Descriptor* family = extension->containing_type();
  // Both directions are kept. If Circle extends Shape under number 101, kinds_ leads from Circle
  // to Shape and 101, and families_ from Shape and 101 to Circle.
  kinds_[extension->message_type()] = {family, extension->number()};
  families_[family][extension->number()] = extension->message_type();
}

const Schema::Kind* Schema::KindOf(const Descriptor* record) const {
  const auto found = kinds_.find(record);
  return found == kinds_.end() ? nullptr : &found->second;
}

const std::map<int, const Descriptor*>* Schema::KindsOf(const Descriptor* family) const {
  const auto found = families_.find(family);
  return found == families_.end() ? nullptr : &found->second;
}

const Descriptor* Schema::ParentOf(const Descriptor* record) const {
  if (const Kind* kind = KindOf(record)) return kind->base;
  for (int i = 0; i < record->field_count(); ++i) {
    if (record->field(i)->options().GetExtension(veskel::base)) {
      return record->field(i)->message_type();
    }
  }
  return nullptr;
}

bool Schema::IsParent(const Descriptor* record) const {
  return IsFamily(record) || inherited_.contains(record);
}

std::vector<const Descriptor*> Schema::RecordsInOrder(const FileDescriptor* file) const {
  Ordering order(*this, file);
  for (int i = 0; i < file->message_type_count(); ++i) order.Add(file->message_type(i));
  return order.records;
}

// ---- References ----

Schema::Target Schema::TargetOf(const FieldDescriptor* reference) const {
  std::string table = reference->options().GetExtension(veskel::ref);
  // A bare items means GameConfig.items, while Other.items names the database Other.
  std::string database = "GameConfig";
  if (const size_t dot = table.find('.'); dot != std::string::npos) {
    database = table.substr(0, dot);
    table = table.substr(dot + 1);
  }
  const std::string& name = reference->full_name();
  // AccessorName cuts off the last three letters unchecked and relies on this rule.
  if (!name.ends_with("_id")) Refuse(name, "a reference ends in _id");
  const auto found = databases_.find(database);
  if (found == databases_.end()) Refuse(name, "no database " + database);
  const auto tables = TablesOf(found->second);
  const auto place = std::ranges::find(tables, table, &FieldDescriptor::name);
  if (place == tables.end()) Refuse(name, "no table " + table);
  // The place counts tables alone. With a plain number as field 1 and tables as fields 2 and 3,
  // the last table has place 1.
  return {found->second, *place, static_cast<size_t>(place - tables.begin())};
}

bool Schema::Links(const Descriptor* record) const {
  std::set<const Descriptor*> seen;
  return Reaches(record, seen);
}

bool Schema::Reaches(const Descriptor* record, std::set<const Descriptor*>& seen) const {
  // A record met before adds nothing: its search is still under way, or it found no reference.
  // This false holds only within the current walk, so it must not be kept as an answer about that
  // record.
  if (!seen.insert(record).second) return false;
  for (int i = 0; i < record->field_count(); ++i) {
    const FieldDescriptor* field = record->field(i);
    if (field->options().HasExtension(veskel::ref)) return true;
    const Descriptor* nested = field->message_type();
    // The search stops at databases, so merely holding one does not count as referring to it.
    if (nested && !IsDatabase(nested) && Reaches(nested, seen)) return true;
  }
  // A field of the family's type may hold any of its kinds, so one kind with a reference is
  // enough.
  if (const auto* kinds = KindsOf(record)) {
    for (const auto& [number, kind] : *kinds) {
      if (Reaches(kind, seen)) return true;
    }
  }
  // A kind also has its base's fields. As the base leads on to all its kinds, one of them that
  // refers makes the whole family count. A parent marked by a base field was already reached in
  // the loop over fields.
  const Kind* kind = KindOf(record);
  return kind && Reaches(kind->base, seen);
}

}  // namespace vorn
