// All of the game's own environment variables. The game and the servers read them with std::getenv. Tests have some
// more.
#pragma once

namespace tidewake::Setting {

inline constexpr auto ADDRESS = "TIDEWAKE_ADDRESS";   // where a server listens and the game connects; default 127.0.0.1
inline constexpr auto PORT = "TIDEWAKE_PORT";         // port of a backend on the local network; default 8080
inline constexpr auto WEB = "TIDEWAKE_WEB";           // the game's website, such as https://play.example.org
inline constexpr auto ASSETS = "TIDEWAKE_ASSETS";     // folder of pictures, fonts and sounds; default build/assets
inline constexpr auto GAMEDATA = "TIDEWAKE_GAMEDATA"; // folder of the tables built from data/; default build/gamedata
inline constexpr auto DATA = "TIDEWAKE_DATA";         // folder for what players and servers save; default build/saved
inline constexpr auto SCREEN = "TIDEWAKE_SCREEN";     // PNG file to which the game saves its screen every second
inline constexpr auto DEV = "TIDEWAKE_DEV";           // 1: development mode, which has its own accounts
inline constexpr auto CLIENTS = "TIDEWAKE_CLIENTS";   // games on one screen, 1 to 4; only in development mode
inline constexpr auto NOTCH = "TIDEWAKE_NOTCH";       // 1: pretend that the screen has a notch
inline constexpr auto SUPPORT = "TIDEWAKE_SUPPORT";   // e-mail address for players' questions; default support@SERVER
inline constexpr auto PLAY_GAMES = "TIDEWAKE_PLAY_GAMES"; // off: signing in with Play Games always fails

}
