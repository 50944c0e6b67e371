// What can be set from outside: each environment variable that the game or a server reads, with std::getenv. Tests have
// some of their own.
#pragma once

namespace tidewake::Setting {

inline constexpr auto ADDRESS = "TIDEWAKE_ADDRESS";   // where a server listens and the game finds it; else 127.0.0.1
inline constexpr auto WEB = "TIDEWAKE_WEB";           // what shared links begin with, such as https://play.example.org
inline constexpr auto ASSETS = "TIDEWAKE_ASSETS";     // the folder of pictures, fonts and sounds; else build/assets
inline constexpr auto GAMEDATA = "TIDEWAKE_GAMEDATA"; // that of the tables as built from data/; else build/gamedata
inline constexpr auto DATA = "TIDEWAKE_DATA";         // that of what players and servers leave behind; else build/saved
inline constexpr auto SCREEN = "TIDEWAKE_SCREEN";     // a file for the latest picture, once a second
inline constexpr auto DEV = "TIDEWAKE_DEV";           // 1: a development run, with accounts of its own
inline constexpr auto CLIENTS = "TIDEWAKE_CLIENTS";   // 1 to 4 games on one screen, in a development run
inline constexpr auto NOTCH = "TIDEWAKE_NOTCH";       // 1: the screen has a notch
inline constexpr auto SUPPORT = "TIDEWAKE_SUPPORT";   // whom players write to; else support@ the server
inline constexpr auto PLAY_GAMES = "TIDEWAKE_PLAY_GAMES"; // off: nobody signs in with the computer's game account

}
