#pragma once
#include <functional>
#include <initializer_list>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/value/json/JsonType.h"

namespace Velmora {

/// The members of a record that travels as JSON, with their keys. The record lists them in its source file:
///
///   void Balances::Describe(ModelTable& table) {
///     MODEL_FIELDS(table, credits, experience, deltas);   // "Credits", "Experience", "Deltas"
///     table.Field("Zone", challengeGroup);                // another key
///   }
///
/// A derived record calls its base's `Describe` first. Reading takes the exact key or one in other letter
/// case, leaves members without a value as they are, and ignores keys it doesn't know.
class ModelTable {
 public:
  struct Type {
    std::size_t size, alignment;
    void (*read)(const Json& json, void* member);
    Json (*write)(const void* member);
  };
  /// Any member, as a function takes it that isn't compiled anew for each.
  struct Member {
    template <class T>
    Member(T& member) : at(&member), type(&TYPE<T>) {}
    const void* at;
    const Type* type;
  };
  /// One that needs no form in JSON.
  struct LocalMember {
    template <class T>
    LocalMember(T& member) : at(&member), type(&LOCAL_TYPE<T>) {}
    const void* at;
    const Type* type;
  };

  void Field(std::string_view key, Member member);
  /// Several, with their names joined by commas; the keys are the names with a capital in front.
  void Fields(std::string_view names, std::initializer_list<Member> members);
  /// Members that don't travel. Naming them tells them from forgotten ones.
  void Local(std::initializer_list<LocalMember> members);
  /// A key that is read through a setter, and not written: `table.Set("Awarded", this, &Level::SetAwarded)`.
  template <class Record, class T>
  void Set(std::string_view key, Record* record, void (Record::*setter)(T)) {
    AddSetter(key, record, [setter](const Json& json, void* at) {
      (static_cast<Record*>(at)->*setter)(As<std::remove_cvref_t<T>>(json));
    });
  }

  void Read(const Json& json, void* record) const;
  Json Write(const void* record) const;

  template <class T>
  static const ModelTable& Of() {
    static const ModelTable table = Make<T>();
    return table;
  }

 private:
  struct Row {
    std::string key;
    std::size_t offset;
    const Type* type;
    std::function<void(const Json&, void*)> set;
  };

  template <class T>
  static constexpr Type TYPE{
      sizeof(T), alignof(T),
      [](const Json& json, void* member) { JsonType<T>::Read(json, *static_cast<T*>(member)); },
      [](const void* member) { return JsonType<T>::Write(*static_cast<const T*>(member)); }};

  template <class T>
  static constexpr Type LOCAL_TYPE{sizeof(T), alignof(T), nullptr, nullptr};

  template <class T>
  static ModelTable Make() {
    T sample{};
    ModelTable table(&sample, sizeof(T), alignof(T));
    sample.Describe(table);
    table.Check(__PRETTY_FUNCTION__, std::is_polymorphic_v<T>);
    return table;
  }
  ModelTable(const void* sample, std::size_t size, std::size_t alignment)
      : sample(static_cast<const char*>(sample)), size(size), alignment(alignment) {}
  void AddSetter(std::string_view key, void* record, std::function<void(const Json&, void*)> set);
  std::size_t OffsetOf(const void* member) const;
  void Check(std::string_view function, bool polymorphic);
  const Row* Find(std::string_view key, std::size_t guess) const;

  const char* sample;  // the record that is described; gone when the table is done
  std::size_t size, alignment;
  std::vector<Row> rows;
  std::vector<Row> local;
};

#define MODEL_FIELDS(table, ...) (table).Fields(#__VA_ARGS__, {__VA_ARGS__})
#define MODEL_LOCAL(table, ...) (table).Local({__VA_ARGS__})

template <class T>
  requires requires(T& record, ModelTable& table) { record.Describe(table); }
struct JsonType<T> {
  static void Read(const Json& json, T& record) { ModelTable::Of<T>().Read(json, &record); }
  static Json Write(const T& record) { return ModelTable::Of<T>().Write(&record); }
};

}  // namespace Velmora
