// A database as the first servers wrote it, with one player and a simulated one. Players have such files: if a test
// with it fails, fix the server, not this file.
#pragma once

namespace tidewake::server {

constexpr const char* FIRST_DATABASE = R"(
PRAGMA journal_mode = WAL;
CREATE TABLE secrets (name TEXT PRIMARY KEY, value TEXT NOT NULL);
CREATE TABLE users (
  uid TEXT PRIMARY KEY, name TEXT NOT NULL DEFAULT '', avatar TEXT NOT NULL DEFAULT '',
  first_login TEXT NOT NULL, last_login TEXT NOT NULL, xp INTEGER NOT NULL DEFAULT 0, tags TEXT NOT NULL DEFAULT '',
  platform TEXT NOT NULL DEFAULT '', version TEXT NOT NULL DEFAULT '', device_token TEXT NOT NULL DEFAULT '',
  last_stage TEXT NOT NULL DEFAULT '');
CREATE TABLE owed_xp (uid TEXT PRIMARY KEY, xp INTEGER NOT NULL);
CREATE TABLE accounts (uid TEXT PRIMARY KEY, display_name TEXT NOT NULL DEFAULT '');
CREATE TABLE providers (
  provider TEXT NOT NULL, key TEXT NOT NULL, uid TEXT NOT NULL, salt TEXT NOT NULL DEFAULT '', password TEXT NOT NULL DEFAULT '',
  PRIMARY KEY (provider, key));
CREATE TABLE resets (code TEXT PRIMARY KEY, email TEXT NOT NULL, expires INTEGER NOT NULL);
CREATE TABLE sessions (token TEXT PRIMARY KEY, uid TEXT NOT NULL, kind TEXT NOT NULL, made INTEGER NOT NULL);
CREATE INDEX sessions_of_user ON sessions (uid, kind, made);
CREATE TABLE admissions (
  client_id INTEGER PRIMARY KEY, uid TEXT NOT NULL, room TEXT NOT NULL, stage TEXT NOT NULL, expires INTEGER NOT NULL);
CREATE TABLE players (
  uid TEXT PRIMARY KEY, bait INTEGER NOT NULL, multiplier INTEGER NOT NULL, boat INTEGER NOT NULL, fisher INTEGER NOT NULL,
  gloves INTEGER NOT NULL, hat INTEGER NOT NULL, reel INTEGER NOT NULL, rod INTEGER NOT NULL);
CREATE TABLE goods (
  uid TEXT NOT NULL, type INTEGER NOT NULL, id INTEGER NOT NULL, amount INTEGER NOT NULL, PRIMARY KEY (uid, type, id));
CREATE TABLE kits (
  id INTEGER PRIMARY KEY AUTOINCREMENT, uid TEXT NOT NULL, gear INTEGER NOT NULL, effects TEXT NOT NULL, attributes INTEGER NOT NULL);
CREATE INDEX kits_of_user ON kits (uid);
CREATE TABLE kit_offers (uid TEXT NOT NULL, product INTEGER NOT NULL, kit INTEGER NOT NULL, day INTEGER NOT NULL);
CREATE TABLE ad_views (
  uid TEXT NOT NULL, placement INTEGER NOT NULL, day INTEGER NOT NULL, views INTEGER NOT NULL, PRIMARY KEY (uid, placement, day));
CREATE TABLE check_ins (uid TEXT PRIMARY KEY, day INTEGER NOT NULL, streak INTEGER NOT NULL, days INTEGER NOT NULL);
CREATE TABLE chest_slots (
  uid TEXT NOT NULL, slot INTEGER NOT NULL, chest INTEGER NOT NULL, status INTEGER NOT NULL, unlock_time INTEGER NOT NULL,
  PRIMARY KEY (uid, slot));
CREATE TABLE chest_counts (uid TEXT PRIMARY KEY, overflow INTEGER NOT NULL, rewards INTEGER NOT NULL);
CREATE TABLE missions (
  uid TEXT NOT NULL, mission INTEGER NOT NULL, day INTEGER NOT NULL, redeemed INTEGER NOT NULL, progress INTEGER NOT NULL,
  PRIMARY KEY (uid, mission, day));
CREATE TABLE tutorials (uid TEXT PRIMARY KEY, states INTEGER NOT NULL);
CREATE TABLE fish_book (
  uid TEXT NOT NULL, species INTEGER NOT NULL, scale INTEGER NOT NULL, count INTEGER NOT NULL, level INTEGER NOT NULL,
  PRIMARY KEY (uid, species));
CREATE TABLE collections (
  uid TEXT NOT NULL, stage TEXT NOT NULL, collection INTEGER NOT NULL, rating INTEGER NOT NULL, PRIMARY KEY (uid, stage, collection));
CREATE TABLE friends (uid TEXT NOT NULL, friend TEXT NOT NULL, PRIMARY KEY (uid, friend));
CREATE TABLE aliases (alias TEXT PRIMARY KEY, uid TEXT NOT NULL);
CREATE TABLE scores (board TEXT NOT NULL, uid TEXT NOT NULL, score INTEGER NOT NULL, PRIMARY KEY (board, uid));
CREATE INDEX scores_by_place ON scores (board, score DESC, uid);
CREATE TABLE score_counts (
  board TEXT NOT NULL, score INTEGER NOT NULL, players INTEGER NOT NULL, PRIMARY KEY (board, score)) WITHOUT ROWID;
CREATE TRIGGER score_comes AFTER INSERT ON scores BEGIN
  INSERT INTO score_counts VALUES (new.board, new.score, 1) ON CONFLICT DO UPDATE SET players = players + 1; END;
CREATE TRIGGER score_goes AFTER DELETE ON scores BEGIN
  UPDATE score_counts SET players = players - 1 WHERE board = old.board AND score = old.score; END;
CREATE TABLE inbox (
  id TEXT PRIMARY KEY, uid TEXT NOT NULL, sender TEXT NOT NULL, title TEXT NOT NULL, body TEXT NOT NULL, body_args TEXT NOT NULL,
  data TEXT NOT NULL, is_open INTEGER NOT NULL DEFAULT 0, creation TEXT NOT NULL);
CREATE TABLE push_messages (uid TEXT NOT NULL, data TEXT NOT NULL, time INTEGER NOT NULL);
CREATE TABLE analytics (id INTEGER PRIMARY KEY, event TEXT NOT NULL);
CREATE TABLE feedback (uid TEXT NOT NULL, time INTEGER NOT NULL, sentiment TEXT NOT NULL, comments TEXT NOT NULL, screenshot TEXT NOT NULL);
CREATE TABLE reports (uid TEXT NOT NULL, reporter TEXT NOT NULL, reason INTEGER NOT NULL, time INTEGER NOT NULL);

INSERT INTO users (uid, name, first_login, last_login, xp) VALUES ('eve', 'Eve', '', '', 123), ('mate2701', 'Finn', '', '', 0);
INSERT INTO friends VALUES ('mate2701', 'eve'), ('eve', 'mate2701');
INSERT INTO kits VALUES (1, 'eve', 27850, '', 0), (2, 'eve', 35265, '4711:3 ', 0), (3, 'eve', 4133, '', 0), (4, 'eve', 59655, '', 0),
  (5, 'eve', 3290, '51063:2 ', 0), (6, 'eve', 29120, '4711:5 815:1 ', 0);
INSERT INTO players VALUES ('eve', 7, 2, 1, 2, 3, 4, 5, 6);
INSERT INTO goods VALUES ('eve', 1, 1, 4000);
INSERT INTO check_ins VALUES ('eve', 20000, 0, 1);
INSERT INTO chest_counts VALUES ('eve', 5, 1);
INSERT INTO fish_book VALUES ('eve', 99, 1500000, 12, 2);
INSERT INTO scores VALUES ('week', 'eve', 30);
)";

}
