// Reads texts that users have made public on the backend. Each text has a key.
#pragma once

#include "backend/backend_api.h"

namespace tidewake {

class StorageAPI : public BackendAPI {
public:
    using BackendAPI::BackendAPI;
    std::string_view GetModuleName() const override { return "storage"; }

    // A text that doesn't exist reads as empty.
    void PublicGet(const std::string& uid, const std::string& key, Callback<const std::string&> onSuccess,
                   RequestFailed onError) const;
    void View(const std::string& uid, const std::string& key, Callback<const std::string&> onSuccess,
              RequestFailed onError) const;

private:
    void Get(const char* path, const std::string& uid, const std::string& key, Callback<const std::string&> onSuccess,
             RequestFailed onError) const;
};

}
