// What the schema's files say together: which records derive from which, and which refer to others.
#pragma once

#include <cstddef>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "schema_compiler/descriptors.h"

namespace vorn {

class Schema {
 public:
  explicit Schema(const std::vector<const FileDescriptor*>& files);

  // ---- Families ----
  struct Kind {
    const Descriptor* base;
    int number;
  };
  const Kind* KindOf(const Descriptor* record) const;  // null: it is none
  // By their numbers; null for what is no family.
  const std::map<int, const Descriptor*>* KindsOf(const Descriptor* family) const;
  bool IsFamily(const Descriptor* record) const { return KindsOf(record) != nullptr; }

  // The record that this one's class derives from, or null.
  const Descriptor* ParentOf(const Descriptor* record) const;
  bool IsParent(const Descriptor* record) const;

  // Parents and nested records first: a class needs those it derives from, and holds others whole.
  std::vector<const Descriptor*> RecordsInOrder(const FileDescriptor* file) const;

  // ---- References ----
  struct Target {
    const Descriptor* database;
    const FieldDescriptor* table;
    size_t place;  // among the database's tables
  };
  Target TargetOf(const FieldDescriptor* reference) const;
  // Whether the record or anything below it refers to the config.
  bool Links(const Descriptor* record) const;

 private:
  void AddKind(const FieldDescriptor* extension);
  bool Reaches(const Descriptor* record, std::set<const Descriptor*>& seen) const;

  std::map<std::string, const Descriptor*> databases_;
  std::map<const Descriptor*, Kind> kinds_;
  std::map<const Descriptor*, std::map<int, const Descriptor*>> families_;
  std::set<const Descriptor*> inherited_;
};

}  // namespace vorn
