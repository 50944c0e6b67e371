#include "backend/storage_api.h"

namespace tidewake {

void StorageAPI::Get(const char* path, const std::string& uid, const std::string& key,
                     Callback<const std::string&> onSuccess, RequestFailed onError) const {
    Send({.Path = path, .Ids = {uid, key}, .Expected = {200, 404}, .Priority = RequestPriority::Blocking}, onError,
         [onSuccess](const BackendRequest& reply) {
             onSuccess(reply.GetStatusCode() == 404 ? "" : reply.GetResponse());
             return true;
         });
}

void StorageAPI::PublicGet(const std::string& uid, const std::string& key, Callback<const std::string&> onSuccess,
                           RequestFailed onError) const {
    Get("/public/{0}/{1}", uid, key, onSuccess, onError);
}

void StorageAPI::View(const std::string& uid, const std::string& key, Callback<const std::string&> onSuccess,
                      RequestFailed onError) const {
    Get("/view/{0}/{1}", uid, key, onSuccess, onError);
}

}
