// Object pools, random choices, and a dictionary that is stored as a list.
#pragma once

#include "engine/random.h"

#include <list>
#include <unordered_set>

namespace tidewake {

template<class T> class Pool {
public:
    virtual ~Pool() = default;
    virtual T* Get() = 0;
    virtual void Recycle(T& element) = 0;
};

// An object from a pool. The pool calls OnInit each time it hands the object out; Recycle returns it to the pool.
template<class T> class IPoolable {
public:
    virtual ~IPoolable() = default;
    virtual void Recycle() = 0;
    virtual void OnInit(Pool<T>& pool) = 0;
};

// Hands out the free element that has been unused the longest. If no element is free, a LimitedPool returns null, and a
// GrowingPool creates another one.
template<class T> class RestingPool : public Pool<T> {
public:
    RestingPool(int initSize, bool grows, std::function<T*()> create) : _create(std::move(create)), _grows(grows) {
        for (int i = 0; i < initSize; ++i) _pool.push_back(_create());
    }
    T* Get() override {
        if (_pool.empty() && !_grows) return nullptr;
        T* element = _pool.empty() ? _create() : _pool.front();
        if (!_pool.empty()) _pool.pop_front();
        element->OnInit(*this);
        return element;
    }
    void Recycle(T& element) override { _pool.push_back(&element); }

private:
    std::list<T*> _pool;
    std::function<T*()> _create;
    bool _grows;
};

template<class T> struct LimitedPool : RestingPool<T> {
    LimitedPool(int capacity, std::function<T*()> create) : RestingPool<T>(capacity, false, std::move(create)) {}
};
template<class T> struct GrowingPool : RestingPool<T> {
    GrowingPool(int initSize, std::function<T*()> create) : RestingPool<T>(initSize, true, std::move(create)) {}
};

// Hands out its elements in turn. If the next element is still in use, it is taken from its user and recycled first.
template<class T> class CircularPool : public Pool<T> {
public:
    CircularPool(int capacity, std::function<T*()> create)
        : _pool(size_t(std::max(1, capacity)))
        , _create(std::move(create)) {}
    T* Get() override {
        T*& slot = _pool[_index];
        _index = (_index + 1) % _pool.size();
        if (!slot) slot = _create();
        T* element = slot;
        if (_used.count(element)) element->Recycle();
        element->OnInit(*this);
        _used.insert(element);
        return element;
    }
    void Recycle(T& element) override { _used.erase(&element); }

private:
    std::vector<T*> _pool;
    std::function<T*()> _create;
    std::unordered_set<T*> _used;
    size_t _index = 0;
};

// A dictionary of items that have a GetId function. Keeps the items in the order of insertion, and is saved as a list.
template<class Item, class Id = std::string> class SerializableDictionary {
public:
    std::vector<Item>& Items() { return _serializedDict; }
    const std::vector<Item>& Items() const { return _serializedDict; }
    Item* Find(const Id& id) {
        auto found = std::find_if(_serializedDict.begin(), _serializedDict.end(),
                                  [&](auto& item) { return item.GetId() == id; });
        return found == _serializedDict.end() ? nullptr : &*found;
    }
    Item& Set(Item item) { // replaces an item with the same id
        if (Item* old = Find(item.GetId())) return *old = std::move(item);
        return _serializedDict.emplace_back(std::move(item));
    }
    bool Remove(const Id& id) {
        return std::erase_if(_serializedDict, [&](auto& item) { return item.GetId() == id; }) > 0;
    }
    template<class Visitor> void Fields(Visitor& field) { field("_serializedDict", _serializedDict); }
    void AfterReading() { // of several items with the same id, keeps the last
        for (size_t i = 0; i < _serializedDict.size();)
            if (std::any_of(_serializedDict.begin() + long(i) + 1, _serializedDict.end(),
                            [&](auto& item) { return item.GetId() == _serializedDict[i].GetId(); }))
                _serializedDict.erase(_serializedDict.begin() + long(i));
            else
                ++i;
    }

private:
    std::vector<Item> _serializedDict;
};

// A weighted random choice. Returns an empty value if there are no items or all weights are 0.
template<class T> class WeightedList {
public:
    void Add(T obj, int weight) {
        _list.push_back({weight, std::move(obj)});
        _sum += weight;
    }
    T Pick(Random& random = Random::Global()) const { return PickX(random.Int(0, _sum)); }
    T PickX(int x) const {
        int total = 0;
        for (auto& element : _list)
            if (x < (total += element.weight)) return element.obj;
        return T();
    }
    bool IsEmpty() const { return _list.empty(); }

private:
    struct ListElement {
        int weight;
        T obj;
    };
    int _sum = 0;
    std::vector<ListElement> _list;
};

struct ListExtension {
    template<class T> static void Shuffle(std::vector<T>& list, Random& random = Random::Global()) {
        for (size_t n = list.size(); n > 1;) {
            auto k = size_t(random.Int(0, int(n)));
            --n;
            std::swap(list[k], list[n]);
        }
    }
    template<class T> static T PickOne(const std::vector<T>& list, Random& random = Random::Global()) {
        return list.empty() ? T() : list[size_t(random.Int(0, int(list.size())))];
    }
    // Returns `count` random items. If the list has no more items than that, returns all of them in their old order.
    template<class T>
    static std::vector<T> PickMultiple(std::vector<T> list, int count, Random& random = Random::Global()) {
        if (count >= int(list.size())) return list;
        Shuffle(list, random);
        list.resize(size_t(std::max(0, count)));
        return list;
    }
};

class RandomRange {
public:
    RandomRange(float min, float max) : _min(min), _max(max) {}
    float Pick() const { return Random::Global().Float(_min, _max); }

private:
    float _min, _max;
};

}
