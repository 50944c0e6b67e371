#include "backend/session.h"

#include "common/hashing.h"

namespace tidewake {

HttpHeaders Session::AuthHeaders() const { return {{"Authorization", "Basic " + Hashing::Base64(Uid + ":" + Token)}}; }

}
