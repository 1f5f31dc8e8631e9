#pragma once

#include "engine/base/LegacyArrays.h"
#include "engine/base/Map.h"

#include <string>
#include <variant>

// Reference-counted strings, numbers and containers, for scripts of the older interface and for user objects of nodes.
// Everything else uses Vector, Map and Value.
namespace cc {

/// Base class of objects that can copy themselves.
class Clonable {
public:
    virtual ~Clonable() = default;
    virtual Ref* clone() const = 0;
};

class __String;
class __Array;
class __Dictionary;

/// `acceptVisitor` calls the overload for the type of its object.
class DataVisitor {
public:
    virtual ~DataVisitor() = default;
    virtual void visit(const __String* text) = 0;
    virtual void visit(const __Array* array) = 0;
    virtual void visit(const __Dictionary* dictionary) = 0;
};

class __String : public Ref, public Clonable {
public:
    static __String* create(const std::string& text);
    static __String* createWithData(const unsigned char* bytes, std::size_t length);   // up to the first zero byte
    static __String* createWithContentsOfFile(const std::string& filename);
    explicit __String(const std::string& text) : _string(text) {}

    const char* getCString() const { return _string.c_str(); }
    std::size_t length() const { return _string.size(); }
    int intValue() const;
    unsigned uintValue() const { return unsigned(intValue()); }
    float floatValue() const { return float(doubleValue()); }
    double doubleValue() const;
    bool boolValue() const;   // false for "", "0" and "false"
    int compare(const char* text) const;
    virtual bool isEqual(const Ref* object) const;   // the same text
    virtual void acceptVisitor(DataVisitor& visitor) const { visitor.visit(this); }
    __String* clone() const override { return create(_string); }

private:
    std::string _string;
};

class __Integer : public Ref {
public:
    static __Integer* create(int value);
    explicit __Integer(int value) : _value(value) {}
    int getValue() const { return _value; }

private:
    int _value;
};

class __Bool : public Ref {
public:
    static __Bool* create(bool value);
    explicit __Bool(bool value) : _value(value) {}
    bool getValue() const { return _value; }

private:
    bool _value;
};

/// An array that owns its objects. Calls with an invalid index do nothing. If `release` is false, the caller takes over
/// the array's reference to the removed object.
class __Array : public Ref, public Clonable {
public:
    static __Array* create() { return createWithCapacity(0); }
    static __Array* createWithCapacity(std::ptrdiff_t capacity);
    static __Array* createWithObject(Ref* object);
    static __Array* createWithArray(const __Array* other);   // with the same objects
    /// Reads an array of strings from a property list.
    static __Array* createWithContentsOfFile(const std::string& filename);

    std::ptrdiff_t count() const { return _objects.size(); }
    std::ptrdiff_t capacity() const { return _objects.capacity(); }
    Ref* getObjectAtIndex(std::ptrdiff_t index) const { return has(index) ? _objects.at(index) : nullptr; }
    Ref* getLastObject() const { return getObjectAtIndex(count() - 1); }
    Ref* getRandomObject() const;
    /// The index of the object, -1 if the array doesn't contain it.
    std::ptrdiff_t getIndexOfObject(Ref* object) const { return _objects.getIndex(object); }
    bool containsObject(Ref* object) const { return _objects.contains(object); }
    bool isEqualToArray(const __Array* other) const;   // true if the other array begins with all objects of this one

    void addObject(Ref* object) { _objects.pushBack(object); }
    void addObjectsFromArray(const __Array* other) { _objects.pushBack(other->_objects); }
    void insertObject(Ref* object, std::ptrdiff_t index);
    void replaceObjectAtIndex(std::ptrdiff_t index, Ref* object, bool release = true);
    void exchangeObject(Ref* a, Ref* b) { exchangeObjectAtIndex(getIndexOfObject(a), getIndexOfObject(b)); }
    void exchangeObjectAtIndex(std::ptrdiff_t a, std::ptrdiff_t b);
    void reverseObjects();

    void removeLastObject(bool release = true) { removeObjectAtIndex(count() - 1, release); }
    void removeObject(Ref* object, bool release = true) { removeObjectAtIndex(getIndexOfObject(object), release); }
    void removeObjectAtIndex(std::ptrdiff_t index, bool release = true);
    void removeObjectsInArray(const __Array* other) { ccArrayRemoveArray(&_objects, &other->_objects); }
    void removeAllObjects() { _objects.clear(); }
    void fastRemoveObject(Ref* object) { fastRemoveObjectAtIndex(getIndexOfObject(object)); }
    void fastRemoveObjectAtIndex(std::ptrdiff_t index);   // moves the last object to this index
    void reduceMemoryFootprint() { ccArrayShrink(&_objects); }

    virtual void acceptVisitor(DataVisitor& visitor) const { visitor.visit(this); }
    __Array* clone() const override;   // copies its objects, too, except those that aren't Clonable

private:
    bool has(std::ptrdiff_t index) const { return index >= 0 && index < count(); }

    _ccArray _objects;
};

/// A dictionary that owns its objects. Its keys are strings or numbers.
class __Dictionary : public Ref, public Clonable {
public:
    static __Dictionary* create();

    void setObject(Ref* object, const std::string& key) { _objects.insert(key, object); }
    void setObject(Ref* object, std::intptr_t key) { _objects.insert(key, object); }
    Ref* objectForKey(const std::string& key) const { return _objects.at(key); }   // null when there is none
    Ref* objectForKey(std::intptr_t key) const { return _objects.at(key); }
    void removeObjectForKey(const std::string& key) { _objects.erase(key); }
    void removeObjectForKey(std::intptr_t key) { _objects.erase(key); }
    void removeAllObjects() { _objects.clear(); }
    std::ptrdiff_t count() const { return _objects.size(); }

    virtual void acceptVisitor(DataVisitor& visitor) const { visitor.visit(this); }
    __Dictionary* clone() const override;

private:
    Map<std::variant<std::string, std::intptr_t>, Ref*> _objects;
};

}
