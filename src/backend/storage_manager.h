// Reads texts that users have made public on the backend, and caches them.
#pragma once

#include "backend/backend_sink.h"
#include "backend/storage_api.h"

#include <map>

namespace tidewake {

class PublicStorage {
public:
    static constexpr double EXPIRATION_TIME = 900; // seconds of unscaled game time

    std::optional<std::string> Get(const std::string& uid, const std::string& key, double now);
    void Put(const std::string& uid, const std::string& key, std::string data, double now);

private:
    struct PublicData {
        std::string Data;
        double Expiration;
    };
    std::map<std::pair<std::string, std::string>, PublicData> _cache; // by user and key
};

class StorageManager : public Component {
public:
    StorageManager& Setup(IBackendSink& backend, StorageAPI storageAPI);

    // Both functions report a failure to the IBackendSink and then call onSuccess with an empty text.
    void PublicGet(const std::string& uid, const std::string& key, Callback<const std::string&> onSuccess) {
        Get(&StorageAPI::PublicGet, uid, key, onSuccess);
    }
    void View(const std::string& uid, const std::string& key, Callback<const std::string&> onSuccess) {
        Get(&StorageAPI::View, uid, key, onSuccess);
    }

private:
    void Get(decltype(&StorageAPI::View) call, const std::string& uid, const std::string& key,
             Callback<const std::string&> onSuccess);

    IBackendSink* _backend = nullptr;
    std::optional<StorageAPI> _storageAPI;
    PublicStorage _publicStorage;
};

}
