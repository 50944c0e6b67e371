#include "backend/storage_manager.h"

#include "engine/scene.h"

namespace tidewake {

std::optional<std::string> PublicStorage::Get(const std::string& uid, const std::string& key, double now) {
    auto found = _cache.find({uid, key});
    if (found == _cache.end()) return {};
    if (now <= found->second.Expiration) return found->second.Data;
    _cache.erase(found);
    return {};
}

void PublicStorage::Put(const std::string& uid, const std::string& key, std::string data, double now) {
    _cache[{uid, key}] = {std::move(data), now + EXPIRATION_TIME};
}

StorageManager& StorageManager::Setup(IBackendSink& backend, StorageAPI storageAPI) {
    _backend = &backend;
    _storageAPI.emplace(std::move(storageAPI));
    return *this;
}

void StorageManager::Get(decltype(&StorageAPI::View) call, const std::string& uid, const std::string& key,
                         Callback<const std::string&> onSuccess) {
    std::optional<std::string> cached = _publicStorage.Get(uid, key, Scene().Time().UnscaledGame);
    if (cached && !cached->empty()) return onSuccess(*cached);
    (*_storageAPI.*call)(uid, key,
                         {*this,
                          [=, this](const std::string& data) {
                              _publicStorage.Put(uid, key, data, Scene().Time().UnscaledGame);
                              onSuccess(data);
                          }},
                         {*this, [=, this](const BackendRequest& br) {
                              _backend->Error(*_storageAPI, br);
                              onSuccess("");
                          }});
}

}
