// Hands things from one thread to another, in order and without a lock.
#pragma once

#include "engine/standard.h"

#include <atomic>

namespace tidewake {

template<class T> class HandoverQueue {
public:
    HandoverQueue() = default;
    HandoverQueue(const HandoverQueue&) = delete;
    ~HandoverQueue() { TakeAll(); }

    void Push(T item) {
        Node* node = new Node{std::move(item), _newest.load()};
        while (!_newest.compare_exchange_weak(node->Before, node)) {
        }
    }

    std::vector<T> TakeAll() { // oldest first
        std::vector<T> items;
        for (Node* node = _newest.exchange(nullptr); node; delete std::exchange(node, node->Before))
            items.push_back(std::move(node->Item));
        std::ranges::reverse(items);
        return items;
    }

private:
    struct Node {
        T Item;
        Node* Before;
    };

    std::atomic<Node*> _newest = nullptr;
};

}
