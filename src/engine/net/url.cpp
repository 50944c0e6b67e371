#include "engine/net/url.h"

namespace tidewake {

std::optional<Url> Url::Parse(std::string_view text) {
    Url url;
    size_t colon = text.find("://");
    if (colon == text.npos) return {};
    url.Scheme = text.substr(0, colon);
    text.remove_prefix(colon + 3);
    size_t path = std::min(text.find_first_of("/?#"), text.size());
    std::string_view host = text.substr(0, path);
    url.Target = text.substr(path);
    if (!url.Target.starts_with('/')) url.Target.insert(0, "/");
    url.Target.resize(std::min(url.Target.find('#'), url.Target.size()));
    size_t port = host.rfind(':');
    if (port != host.npos && host.find(']', port) == host.npos) {
        url.Port = host.substr(port + 1);
        host = host.substr(0, port);
    } else {
        url.Port = url.IsSecure() ? "443" : "80";
    }
    url.Host = host;
    bool known = url.Scheme == "http" || url.Scheme == "https" || url.Scheme == "ws" || url.Scheme == "wss";
    bool clean = std::none_of(text.begin(), text.end(), [](char c) { return uint8_t(c) <= ' ' || c == 0x7F; });
    if (!known || !clean || url.Host.empty() || url.Host.find('@') != url.Host.npos ||
        url.Port.find_first_not_of("0123456789") != url.Port.npos || url.Port.size() > 5) // ports have up to 5 digits
        return {};
    return url;
}

std::string PercentEncode(std::string_view text) {
    std::string encoded;
    for (char c : text) {
        bool plain = (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '-' ||
                     c == '_' || c == '.' || c == '~';
        if (plain)
            encoded += c;
        else
            ((encoded += '%') += "0123456789ABCDEF"[uint8_t(c) >> 4]) += "0123456789ABCDEF"[c & 15];
    }
    return encoded;
}

std::string PercentDecode(std::string_view text) {
    auto digit = [](char c) {
        return c >= '0' && c <= '9'   ? c - '0'
               : c >= 'a' && c <= 'f' ? c - 'a' + 10
               : c >= 'A' && c <= 'F' ? c - 'A' + 10
                                      : -1;
    };
    std::string plain;
    for (size_t i = 0; i < text.size(); ++i) {
        if (text[i] == '%' && i + 2 < text.size() && digit(text[i + 1]) >= 0 && digit(text[i + 2]) >= 0) {
            plain += char(digit(text[i + 1]) * 16 + digit(text[i + 2]));
            i += 2;
        } else {
            plain += text[i];
        }
    }
    return plain;
}

}
