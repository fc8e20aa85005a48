#include "game/program.h"

int main(int count, char** arguments) {
    Program::Options options;
    if (!Program::Read(count, arguments, options)) return 2;
    if (!Program::Open(options)) return 1;
    while (App::Frame()) {
    }
    Program::Close();
}
