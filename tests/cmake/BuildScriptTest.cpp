#include "tests/runner/Apart.h"
#include <cstdlib>
#include <filesystem>
#include <gtest/gtest.h>
#include <unistd.h>

namespace tarnwick
{

EACH_TEST_RUNS_APART;

/// A project with three small files, which the real scripts build.
class BuildScriptTest : public testing::Test
{
protected:
    const std::string _folder =
        std::filesystem::temp_directory_path() / ("tarnwick-build-script-" + std::to_string(getpid()));

    void SetUp() override
    {
        unsetenv("BUILD");
        unsetenv("OPTIONS");
        const std::string first = _folder + "/first";
        Run("mkdir -p " + first +
            "; cp -r --parents scripts/{build,environment,folder,moved,processors} cmake/Batches.cmake " + first +
            "; cd " + first + R"sh(
            cat > CMakeLists.txt << 'END'
cmake_minimum_required(VERSION 3.25)
project(Small CXX)
include(cmake/Batches.cmake)
tarnwick_sources(sources FOLDERS code)
add_executable(program ${sources})
target_include_directories(program PRIVATE .)
target_compile_features(program PRIVATE cxx_std_20)
target_compile_definitions(program PRIVATE WORD="${WORD}")
END
            mkdir code
            echo 'const char* Place() { return "first"; }' > code/Place.cpp
            echo 'int Unused() { return 0; }' > code/Unused.cpp
            echo '#include <cstdio>
                extern const char* Place();
                int main() { std::printf("%s %s", Place(), WORD); }' > code/Program.cpp
            echo build > .gitignore)sh");
    }

    void TearDown() override { std::filesystem::remove_all(_folder); }

    /// In these commands, `built TEXT` builds the project in the current folder, and fails unless its program prints
    /// this text.
    static void Run(const std::string& commands)
    {
        const std::string script = R"sh(set -e
            # A developer may sign all commits, or run the tests from a hook.
            export GIT_CONFIG_GLOBAL=/dev/null GIT_CONFIG_NOSYSTEM=1; unset $(git rev-parse --local-env-vars)
            built() { scripts/build; [ "$(build/program)" = "$1" ]; }
            )sh" + commands;
        setenv("SCRIPT", script.c_str(), 1);
        EXPECT_EQ(std::system(R"sh(bash -c "$SCRIPT" 2>&1)sh"), 0) << script;
    }
};

TEST_F(BuildScriptTest, MovedAndCopiedFoldersBuildTheirOwnSourcesWithTheSameOptions)
{
    Run("cd " + _folder + R"sh(
        cd first; OPTIONS=-DWORD=kept built 'first kept'; cd ..
        cp -a first copy
        sed -i s/first/copy/ copy/code/Place.cpp
        cd copy; built 'copy kept'; cd ..
        mv first renamed
        sed -i s/first/renamed/ renamed/code/Place.cpp
        cd renamed; built 'renamed kept'
        # CMake has been interrupted when it had found the compiler, but not tested it yet.
        rm build/build.ninja; sed -i /COMPILE_FEATURES/d build/CMakeFiles/*/CMakeCXXCompiler.cmake
        built 'renamed kept'; cd ..
        ln -s renamed link
        cd link; scripts/build | grep 'no work to do')sh");
}

TEST_F(BuildScriptTest, ProjectsFromAMachineWhoseClockIsAheadAreBuiltOnce)
{
    Run("cd " + _folder + R"sh(/first
        ahead() { find . -type f -exec touch -d '+1 hour' {} +; }
        ahead; built 'first '
        scripts/build | grep 'no work to do'
        cp -a . ../copy; cd ../copy # with its build folder
        ahead; BUILD=./build built 'first '
        scripts/build | grep 'no work to do')sh");
}

TEST_F(BuildScriptTest, EditedFilesAreCompiledOnTheirOwn)
{
    Run("cd " + _folder + R"sh(/first
        batched() { [ "$(grep -rho '[A-Z][a-z]*\.cpp' build/batches | sort | xargs)" = "$1" ]; }
        commit() { git add .; git -c user.name=A -c user.email=a@b commit -qm Files; }
        git init -q .; commit
        built 'first '; batched 'Place.cpp Program.cpp Unused.cpp'
        sed -i s/first/second/ code/Place.cpp; touch code/New.cpp
        built 'second '; batched 'Program.cpp Unused.cpp'
        commit
        built 'second '; batched 'New.cpp Place.cpp Program.cpp Unused.cpp'
        # In a copy without its own repository, inside another one, no file counts as edited.
        mkdir copy; cp -r scripts cmake code CMakeLists.txt copy; cd copy
        built 'second '; batched 'New.cpp Place.cpp Program.cpp Unused.cpp')sh");
}

TEST_F(BuildScriptTest, SettingsForOtherProjectsStopNoBuild)
{
    Run("cd " + _folder + R"sh(/first
        mkdir -p ../other/{bin,scripts}
        for program in c++ ninja pkg-config; do ln -s /bin/false ../other/bin/$program; done
        sed -i '2a find_program(PKG_CONFIG_EXECUTABLE pkg-config)' CMakeLists.txt
        mkdir build; echo "PKG_CONFIG_EXECUTABLE:FILEPATH=/bin/false" > build/CMakeCache.txt # from a build that failed
        other="$(realpath ../other)"
        (export PATH="$other/bin:$PATH" CMAKE_PREFIX_PATH="$other" CDPATH="$other"
            export CXX=false CXXFLAGS=-wrong LDFLAGS=-wrong CMAKE_BUILD_TYPE=Debug
            built 'first ')
        grep PKG_CONFIG_EXECUTABLE:FILEPATH=/usr/bin/ build/CMakeCache.txt
        grep -x CMAKE_BUILD_TYPE:STRING= build/CMakeCache.txt)sh");
}

TEST_F(BuildScriptTest, TheCompilerCacheIsCreatedOrLeftOut)
{
    Run("cd " + _folder + R"sh(/first
        unset CCACHE_DISABLE
        sed -i '2a set(CMAKE_CXX_COMPILER_LAUNCHER ccache)' CMakeLists.txt
        CCACHE_DIR=/dev/null/cache built 'first '
        rm -r build
        CCACHE_DIR="$PWD/cache/new" built 'first '
        ls cache/new/?)sh"); // compiled files
}

TEST_F(BuildScriptTest, TestsAreFoundByThePathOfTheirSource)
{
    Run("cp scripts/run-tests " + _folder + "/first/scripts; cd " + _folder + R"sh(/first
        mkdir build; echo 'add_test(found sh -c "[ $TARNWICK_TESTS = robot/Body ]")' > build/CTestTestfile.cmake
        for path in {src,tests}/robot/Body{,.cpp} src/robot/Body.h; do scripts/run-tests $path; done)sh");
}

TEST_F(BuildScriptTest, WhoCannotWriteToTheBuildFolderReadsWhatToDo)
{
    if (getuid() != 0)
        GTEST_SKIP() << "only root can act as several users";
    Run("cd " + _folder + R"sh(/first
        says() { local text="$1"; shift; if said="$("$@" 2>&1)"; then exit 1; fi; grep "$text" <<< "$said"; }
        nobody=(setpriv --reuid=65534 --regid=65534 --clear-groups)
        says 'clone it into a folder of your own' "${nobody[@]}" scripts/build # there is no build folder yet
        chown -R 65534 .
        says 'without sudo' env SUDO_USER=nobody scripts/build
        mkdir build; touch build/file; chown 65534 build # root has built here
        says 'sudo chown -R 65534' "${nobody[@]}" scripts/build)sh");
}

TEST_F(BuildScriptTest, PackagesAreInstalledDespiteALostSourceAndOtherUpdates)
{
    Run("cp scripts/install scripts/packages.txt " + _folder + "/first/scripts; cd " + _folder + R"sh(/first
        mkdir tools; cd tools
        printf '#!/bin/sh\nexec "$@"' > sudo
        cat > apt-get <<'END'
#!/bin/sh
case " $* " in
*" update "*)
    echo update >> log
    if [ "$(wc -l < log)" = 1 ]; then problem='Could not get lock'; else problem='A source is gone'; fi
    echo "E: $problem" >&2
    exit 100 ;;
*" --simulate "*) [ ! -e conflict ] || echo 'Remv other-server [1.0]' ;;
*" --no-remove "*) echo install >> log; [ ! -e offline ] || exit 100 ;;
esac
END
        for tool in dpkg-query sleep; do ln -s /bin/true $tool; done
        chmod +x sudo apt-get; cd ..; export PATH="$PWD/tools:$PATH"
        scripts/install; [ "$(xargs < scripts/log)" = 'update update install' ]
        fails() { if said="$(scripts/install 2>&1)"; then exit 1; else [ $? = "$1" ]; fi; }
        touch scripts/offline; fails 100; if grep 'in the way' <<< "$said"; then exit 1; fi
        touch scripts/conflict; fails 1; grep 'in the way: other-server' <<< "$said")sh");
}

TEST_F(BuildScriptTest, HeadersFitADriverFromTheBackports)
{
    Run("cp scripts/install scripts/packages.txt " + _folder + "/first/scripts; cd " + _folder + R"sh(/first
        mkdir tools 'temporary files'; cd tools
        printf 'Package: own' > preferences # without a line break
        cat > apt-get <<'END'
#!/bin/sh
for word; do case "$word" in Dir::Etc::Preferences=*) awk -v RS= '{ print $2 }' "${word#*=}" > preferred ;; esac; done
END
        printf "#!/bin/sh\necho \"own='$PWD/preferences'\"" > apt-config
        printf '#!/bin/sh\necho "installed 26.1~bpo13+1 mesa"; echo "installed 1.7 libglvnd"' > dpkg-query
        printf '#!/bin/sh\nexec "$@"' > sudo
        chmod +x *; cd ..; export PATH="$PWD/tools:$PATH" TMPDIR="$PWD/temporary files"
        scripts/install; [ "$(xargs < scripts/preferred)" = 'own src:mesa' ]
        [ -z "$(ls "$TMPDIR")" ])sh");
}

TEST_F(BuildScriptTest, AnyUsableVersionOfTheGraphicsLibraryIsInstalled)
{
    Run("cp scripts/install scripts/packages.txt " + _folder + "/first/scripts; cd " + _folder + R"sh(/first
        mkdir tools; cd tools
        printf '#!/bin/sh\nsed "s/^/installed:/; s/libogre-.*-dev/$library/" packages.txt' > dpkg-query
        printf '#!/bin/sh\necho 1000' > id
        printf '#!/bin/sh\necho "$*"' > apt-get
        cat > apt-cache <<'END'
#!/bin/sh
# Other commands also name packages that cannot be installed, such as those of a release that the machine's preferences exclude.
[ "$*" = 'show --no-all-versions libogre-*1?-dev' ] && for name in $offered; do echo "Package: $name"; done
END
        ln -s /bin/false sudo
        chmod +x dpkg-query id apt-get apt-cache; cd ..; export PATH="$PWD/tools:$PATH"
        for library in libogre-1.12-dev libogre-14-dev; do [ -z "$(library=$library scripts/install)" ]; done
        # The package sources can be those of two releases.
        export offered="libogre-14-dev libogre-1.12-dev"
        if said="$(library=libogre-1.9-dev scripts/install 2>&1)"; then exit 1; fi
        grep -x 'Installing: libogre-1.12-dev' <<< "$said"
        # Before the first download of the lists, no names are known.
        if said="$(offered= library=libogre-1.9-dev scripts/install 2>&1)"; then exit 1; fi
        # An administrator can be in a folder with any files.
        touch libogre-14-dev
        eval "$(grep 'apt-get update;' <<< "$said")" | grep -x 'install --no-install-recommends libogre-\*1?-dev')sh");
}

} // namespace tarnwick
